#include "ui/heroes/souls/hero_soul_buff_refine_ui.h"

#include <utility>

#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/heroes.h"
#include "ui/base/ui_utils.h"
#include "ui/heroes/souls/soul_events.h"

namespace game {

FIELDS(HeroSoulBuffRefineUI, old_item, new_item, full_score_gob, refine_cost_1_item, refine_cost_2_item,
       refine_cost_3_item, refine_button, close_button);

namespace {

SoulState::Buff BuffAt(const SoulState& state, int32_t place) {
    return place >= 0 && place < std::ssize(state.buffs) ? state.buffs[static_cast<size_t>(place)]
                                                         : SoulState::Buff();
}

}  // namespace

void HeroSoulBuffRefineItem::ListFields(engine::FieldList& list) {
    SoulBuffRow::ListFields(list);
    list.Add(NAMED_FIELDS(Hidden(choose_gob), Hidden(rune_effect), arrow, add_score_text, button_choose));
}

void HeroSoulBuffRefineItem::OnShow() {
    SoulBuffRow::OnShow();
    rune_effect.SetActive(false);
    Listen(button_choose, Callback<void()>([this] {
               if (const Callback<void()> then = choose_) then();
           }));
}

void HeroSoulBuffRefineItem::SetData(const Shown& shown) {
    SoulBuffRow::SetData(shown.place);
    choose_ = shown.choose;
    button_choose.SetActive(static_cast<bool>(choose_));
    choose_gob.SetActive(shown.is_chosen);
    add_score_text->SetValue(shown.gain > 0 ? engine::Concat('+', shown.gain) : "");
    arrow.SetActive(!choose_);
    arrow->SetTint(shown.gain > 0 ? engine::look::gold : engine::look::note);
}

// ---- the window

void HeroSoulBuffRefineUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HeroSoulBuffRefineUI::Close>(this));
    Listen(refine_button, Bind<&HeroSoulBuffRefineUI::RefineClick>(this));
    for (const auto& changed : {EVENT_DEFINE::ITEM_REFRESHUI, EVENT_DEFINE::REFRESH_USER_INFO})
        Listen(changed, Bind<&HeroSoulBuffRefineUI::UpdateCostInfo>(this));
    Listen(EVENT_DEFINE::HERO_SOUL_REFRESH_DATA, Bind<&HeroSoulBuffRefineUI::Refresh>(this));
    Listen(S2C_MESSAGE_TYPE::HERO_SOUL_PURIFY_ERROR, &UIUtils::ShowRefusal);
}

void HeroSoulBuffRefineUI::Open(int32_t hero_id, int32_t soul_index) {
    hero_id_ = hero_id;
    soul_index_ = soul_index;
    soul_id_ = ItemAt(FieldOf(HeroConfigManager::Instance().GetHeroData(hero_id), &HeroDataVO::hero_soul),
                      soul_index);
    before_ = now_ = Stored();
    Object().SetActive(true);
    UpdateCostInfo();
    choose_buff_index_ = -1;
    ChooseBuff(0);
}

SoulState HeroSoulBuffRefineUI::Stored() const {
    return SoulState::Of(Store<HeroCollection>().GetHeroSoulInfo(hero_id_, soul_index_));
}

void HeroSoulBuffRefineUI::ChooseBuff(int32_t buff_index) {
    if (choose_buff_index_ == buff_index) return;
    choose_buff_index_ = buff_index;
    before_ = now_;
    Draw();
    EVENT_DEFINE::HERO_SOUL_CHOOSE_BUFF_ITEM.Raise();
}

void HeroSoulBuffRefineUI::Draw() {
    const auto rows = [&](const SoulState& state, bool is_before) {
        std::vector<HeroSoulBuffRefineItem::Shown> shown;
        for (const SoulBuffRow::Shown& place : SoulBuffRow::Of(soul_id_, state)) {
            const auto index = static_cast<int32_t>(shown.size());
            HeroSoulBuffRefineItem::Shown& row = shown.emplace_back();
            row.place = place;
            row.place.tells_range = false;
            if (is_before) {
                row.is_chosen = index == choose_buff_index_;
                row.choose = Callback<void()>([this, index] { ChooseBuff(index); });
            } else {
                row.gain = BuffAt(now_, index).score - BuffAt(before_, index).score;
            }
        }
        return shown;
    };
    const bool is_full = BuffAt(now_, choose_buff_index_).score >= SoulState::best_score;
    old_item_list_.Show(old_item, rows(is_full ? now_ : before_, true), &HeroSoulBuffRefineItem::SetData);
    new_item_list_.Show(new_item, rows(now_, false), &HeroSoulBuffRefineItem::SetData);
    full_score_gob.SetActive(is_full);
    refine_button.SetActive(!is_full);
}

void HeroSoulBuffRefineUI::UpdateCostInfo() {
    const SystemVO* price = Setting(SYSTEMCONFIG_ID::HERO_SOUL_PURIFY_COST);
    if (!price) return;
    const Backpack& owned = Store<Backpack>();
    is_enough_ = owned.CurrentResIsEnough(price->resource) && owned.ItemIsEnough(price->item_rewards);
    refine_cost_1_item.SetActive(!price->resource.Empty());
    if (const ResourceCountVO* cost = RowAt(price->resource, 0))
        refine_cost_1_item->SetCostDataWithOut(*cost, false);
    const Widget<CurrencyItem> items[] = {refine_cost_2_item, refine_cost_3_item};
    for (int32_t i = 0; i < std::ssize(items); ++i) {
        const ItemRewardConfigVO* cost = RowAt(price->item_rewards, i);
        items[i].SetActive(cost != nullptr);
        if (cost) items[i]->SetCostItemData(*cost, false);
    }
}

void HeroSoulBuffRefineUI::RefineClick() {
    constexpr int32_t red = 4;
    const int32_t buff = BuffAt(now_, choose_buff_index_).id;
    const int32_t colour = buff == 0 ? 0
                                     : FieldOf(CardConfigManager::Instance().GetHeroSoulBuffPoolVO(buff),
                                               &HeroSoulBuffPool::colour);
    if (colour < red) return UIUtils::ShowTip("HERO_SOUL_TIPS_5");
    if (!is_enough_) return UIUtils::ShowTip("WARNING_01");
    LockUntilAnswer(refine_button,
                    {S2C_MESSAGE_TYPE::HERO_SOUL_PURIFY, S2C_MESSAGE_TYPE::HERO_SOUL_PURIFY_ERROR});
    Server::Send(C2S_MESSAGE_TYPE::HERO_SOUL_PURIFY,
                 {.hero_id = hero_id_, .slot = soul_index_, .lock_pos = choose_buff_index_});
}

// Also after a lost connection, which may have taken the answer with it.
void HeroSoulBuffRefineUI::Refresh() {
    before_ = std::exchange(now_, Stored());
    Draw();
    const bool is_better = BuffAt(now_, choose_buff_index_).score > BuffAt(before_, choose_buff_index_).score;
    if (is_better) new_item_list_[choose_buff_index_]->ShowRuneEffect();
}

}  // namespace game
