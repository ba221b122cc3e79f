#include "ui/battle_pass/hero_choice.h"

#include <utility>

#include "app/stores/server.h"
#include "engine/templates/fields.h"
#include "net/messages/recharge.h"
#include "ui/battle_pass/battle_pass_events.h"
#include "ui/battle_pass/passes.h"

namespace game {

FIELDS(BattlePassSelectHeroUI, close_button, selectGridAdapter, btn_sure);

void BattlePassSelectHeroItem::SetData(const SelectHeroModel& shown) {
    index_ = shown.index;
    ShowSkin(shown.hero.id);
    Mark({.chosen = shown.is_chosen});
}

void BattlePassSelectHeroItem::OnClickSelect() {
    EVENT_DEFINE::BATTLE_PASS_SELECT_HERO.Raise(index_);
}

void BattlePassSelectHeroUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&BattlePassSelectHeroUI::Close>(this));
    Listen(btn_sure, Bind<&BattlePassSelectHeroUI::Sure>(this));
    Listen(EVENT_DEFINE::BATTLE_PASS_SELECT_HERO, Bind<&BattlePassSelectHeroUI::UpdateSelectHero>(this));
    EVENT_DEFINE::BATTLE_PASS_SET_MASK.Raise(true);
}

void BattlePassSelectHeroUI::OnHide() {
    BasicUIScreen::OnHide();
    EVENT_DEFINE::BATTLE_PASS_SET_MASK.Raise(false);
}

void BattlePassSelectHeroUI::Open() {
    Object().SetActive(true);
    UpdateSelectHero(PassOfPlayer().self_selected_hero);
}

void BattlePassSelectHeroUI::UpdateSelectHero(int32_t index) {
    selectHeroIndexID_ = index;
    btn_sure->SetInteractable(index >= 0);
    FillLater(selectGridAdapter, Bind<&BattlePassSelectHeroUI::FillHeroes>(this));
}

void BattlePassSelectHeroUI::FillHeroes() {
    std::vector<BattlePassSelectHeroItem::SelectHeroModel> heroes;
    for (const ItemRewardConfigVO& hero : PassOfSeason().hero_id) {
        const auto index = static_cast<int32_t>(heroes.size());
        heroes.push_back({hero, index, index == selectHeroIndexID_});
    }
    selectGridAdapter->SetData(std::move(heroes));
}

void BattlePassSelectHeroUI::Sure() {
    Server::Send(C2S_MESSAGE_TYPE::BATTLEPASS_SELF_SELECTED_HERO, {.index_id = selectHeroIndexID_});
    Close();
}

}  // namespace game
