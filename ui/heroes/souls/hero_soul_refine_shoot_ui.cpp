#include "ui/heroes/souls/hero_soul_refine_shoot_ui.h"

#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "engine/core/text.h"
#include "ui/heroes/souls/soul_events.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

FIELDS(HeroSoulRefineShootCostItem, item, Hidden(choose_gob), choose_button, tips_button);
FIELDS(HeroSoulRefineShootUI, item_gob, In(pro_gob, pro_texts));
FIELDS(HeroSoulRefineShootTipsUI, txt_content, toggle, btn_cancel, btn_confirm);

void HeroSoulRefineShootCostItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, Callback<void()>([this] { choose_(); }));
    Listen(tips_button, Callback<void()>([this] { OpenItemTip(ItemAnyInfo::OfItem(item_id_, 1)); }));
}

void HeroSoulRefineShootCostItem::SetData(int32_t id, bool is_chosen, const Callback<void()>& choose) {
    item_id_ = id;
    choose_ = choose;
    item->SetData(ItemAnyInfo::OfItem(id, Store<Backpack>().GetItemNumByConfigyID(id)));
    item->ShowName(false);
    choose_gob.SetActive(is_chosen);
}

void HeroSoulRefineShootUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::HERO_SOUL_SHOOT_CHOOSE_ITEM, Bind<&HeroSoulRefineShootUI::UpdateItems>(this));
    UpdateItems();
}

void HeroSoulRefineShootUI::UpdateItems() {
    pro_gob.SetActive(choose_item_id_ != 0);
    item_list_.Show(item_gob, CardConfigManager::Instance().GetHeroSoulItemDict().Keys(),
                    [this](HeroSoulRefineShootCostItem& cell, int32_t id) {
                        const bool is_chosen = id == choose_item_id_;
                        cell.SetData(id, is_chosen, Callback<void()>([this, id, is_chosen] {
                                         ChooseItem(is_chosen ? 0 : id);
                                     }));
                    });
}

void HeroSoulRefineShootUI::ChooseItem(int32_t item_id) {
    choose_item_id_ = item_id;
    if (item_id != 0)
        UpdateProbability(
            FieldOf(CardConfigManager::Instance().GetHeroSoulItemVO(item_id), &HeroSoulItemVO::probability));
    EVENT_DEFINE::HERO_SOUL_SHOOT_CHOOSE_ITEM.Raise();
}

void HeroSoulRefineShootUI::UpdateProbability(const std::vector<int32_t>& probs) {
    // Only the rare colours have a name.
    constexpr std::array names = {"HERO_SOUL_COLOUR_1", "HERO_SOUL_COLOUR_1", "HERO_SOUL_COLOUR_1",
                                  "HERO_SOUL_COLOUR_2", "HERO_SOUL_COLOUR_3"};
    for (size_t i = 0; i < pro_texts.size(); ++i) {
        pro_texts[i].SetActive(i < probs.size());
        if (i >= probs.size()) continue;
        pro_texts[i]->SetValue(engine::Concat(TextOf(names[i]), probs[i], '%'));
        pro_texts[i]->SetColor(QualityColors::GetEquipmentColorByLevel(static_cast<int32_t>(i) + 1));
    }
}

// ---- the question

void HeroSoulRefineShootTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_confirm, Bind<&HeroSoulRefineShootTipsUI::OnButtonConfirm>(this));
    Listen(btn_cancel, Bind<&HeroSoulRefineShootTipsUI::OnButtonCancel>(this));
    Listen(toggle, Bind<&HeroSoulRefineShootTipsUI::CheckChange>(this));
    toggle->SetOn(false);
}

void HeroSoulRefineShootTipsUI::ShowConfirm(const std::string& desc, const Action& confirm,
                                            const Action& cancel) {
    Object().SetActive(true);
    txt_content->SetValue(desc);
    callback_confirm_ = confirm;
    callback_cancel_ = cancel;
}

void HeroSoulRefineShootTipsUI::CheckChange(bool is_check) {
    Store<HeroCollection>().is_hide_hero_soul_refine_shoot_tips = is_check;
}

void HeroSoulRefineShootTipsUI::OnButtonConfirm() {
    Close();
    if (const Action then = callback_confirm_) then();
}

void HeroSoulRefineShootTipsUI::OnButtonCancel() {
    Close();
    if (const Action then = callback_cancel_) then();
}

}  // namespace game
