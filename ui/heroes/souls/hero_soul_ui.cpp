#include "ui/heroes/souls/hero_soul_ui.h"

#include <algorithm>
#include <utility>

#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/templates/fields.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/handbook/hero_handbook_ui.h"
#include "ui/heroes/hero_events.h"
#include "ui/heroes/souls/hero_soul_rank_ui.h"
#include "ui/heroes/souls/soul_events.h"

namespace game {

FIELDS(HeroSoulUI, items, name_text, sum_text, rank_button, soulBuffDetailUI, open_buff_button,
       In(buff_list_gob, soulInfoUI, close_buff_button));

void HeroSoulItem::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(Hidden(glow)));
    SoulRow::ListFields(list);
}

void HeroSoulItem::SetData(int32_t soul_id, int32_t index, bool is_unlock) {
    const int32_t hero = FieldOf(CardConfigManager::Instance().GetHeroSoulVO(soul_id), &HeroSoulVO::hero_id);
    const HeroCollection& heroes = Store<HeroCollection>();
    SoulRow::SetData({.soul = soul_id,
                      .hero_level = heroes.GetGveHeroCardLevel(hero) + 1,
                      .is_open = is_unlock,
                      .state = SoulState::Of(heroes.GetHeroSoulInfo(hero, index))});
    RedDotManager::ShowRedDot(Object(), HeroHandbookUI::IsShowHeroSoulRed(hero, index), {-20, -8});
}

void HeroSoulUI::OnShow() {
    HeroPage::OnShow();
    Listen(close_buff_button, Bind<&HeroSoulUI::CloseBuffUI>(this));
    Listen(open_buff_button, Callback<void()>([this] {
               is_hand_close_ = false;
               UpdateSoulList();
           }));
    Listen(rank_button, Bind<&HeroSoulUI::OpenRankUI>(this));
    for (const auto& changed : {EVENT_DEFINE::HERO_SOUL_REFRESH_DATA, EVENT_DEFINE::UPDATE_REDDOT})
        Listen(changed, Bind<&HeroSoulUI::UpdateSoulList>(this));
    Listen(EVENT_DEFINE::REFRESH_HERO_STRENGTHEN_BUFF, Bind<&HeroSoulUI::ShowBonuses>(this));
    for (size_t slot = 0; slot < items.size(); ++slot) {
        if (!items[slot]) continue;
        items[slot]->tapped = Callback<void()>([this, slot] {
            const auto index = static_cast<int32_t>(slot);
            const auto& souls =
                FieldOf(HeroConfigManager::Instance().GetHeroData(hero_id_), &HeroDataVO::hero_soul);
            ChooseSoul(ItemAt(souls, index), index);
        });
    }
}

void HeroSoulUI::OnHide() {
    current_soul_index_ = none;
    HeroPage::OnHide();
}

void HeroSoulUI::UpdateInfo(int32_t skin) {
    const int32_t hero = HeroUtils::GetHeroOriginalId(skin);
    if (std::exchange(hero_id_, hero) != hero) current_soul_index_ = none;
    UpdateSoulList();
}

void HeroSoulUI::UpdateSoulList() {
    const std::vector<int32_t>& souls =
        FieldOf(HeroConfigManager::Instance().GetHeroData(hero_id_), &HeroDataVO::hero_soul);
    const HeroCollection& heroes = Store<HeroCollection>();
    const auto bought =
        static_cast<uint32_t>(FieldOf(heroes.GetHeroSoulInfo(hero_id_), &HeroSoulInfo::slot_unlock));
    for (size_t i = 0; i < items.size(); ++i) {
        items[i].SetActive(i < souls.size());
        if (i < souls.size()) items[i]->SetData(souls[i], static_cast<int32_t>(i), (bought >> i & 1) != 0);
    }
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(heroes.WornSkin(hero_id_));
    name_text->SetValue(TextOf(FieldOf(look, &SkinDataVO::name)));
    sum_text->SetValue(TextOf("HERO_SOUL_SUM", {std::to_string(heroes.GetHeroSoulScore(hero_id_))}));
    buff_list_gob.SetActive(!is_hand_close_ && !souls.empty());
    ShowBonuses();
    if (is_hand_close_ || souls.empty()) return Mark();
    const int32_t index = std::max(current_soul_index_, 0);
    ChooseSoul(ItemAt(souls, index), index);
}

void HeroSoulUI::ChooseSoul(int32_t soul_id, int32_t soul_index) {
    current_soul_index_ = soul_index;
    OpenBuffUI();
    soulInfoUI->SetData(soul_id, soul_index);
    Mark();
}

void HeroSoulUI::OpenBuffUI() {
    is_hand_close_ = false;
    buff_list_gob.SetActive(true);
    ShowBonuses();
}

void HeroSoulUI::CloseBuffUI() {
    is_hand_close_ = true;
    current_soul_index_ = none;
    buff_list_gob.SetActive(false);
    ShowBonuses();
    Mark();
}

void HeroSoulUI::ShowBonuses() {
    const bool is_shown = !buff_list_gob.Active();
    soulBuffDetailUI.SetActive(is_shown);
    open_buff_button.SetActive(is_shown);
    if (is_shown) soulBuffDetailUI->SetData(hero_id_, HeroSoulBuffDetailUI::souls);
}

void HeroSoulUI::Mark() {
    for (size_t i = 0; i < items.size(); ++i) items[i]->Mark(static_cast<int32_t>(i) == current_soul_index_);
    EVENT_DEFINE::CHOOSE_SOUL_ITEM.Raise();
}

void HeroSoulUI::OpenRankUI() {
    HallScreens::Open<HeroSoulRankUI>([hero = hero_id_](HeroSoulRankUI& ranks) { ranks.Open(hero); });
}

}  // namespace game
