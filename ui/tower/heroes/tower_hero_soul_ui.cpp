#include "ui/tower/heroes/tower_hero_soul_ui.h"

#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/heroes/hero_events.h"

namespace game {

FIELDS(TowerHeroSoulInfoUI, score_text, base_buff_text, buffListAdapter);
FIELDS(TowerHeroSoulUI, items, Hidden(none_text), open_buff_button,
       In(buff_list_gob, soulInfoUI, close_buff_button));

namespace {

const std::vector<int32_t>& SoulsOf(int32_t hero) {
    return FieldOf(HeroConfigManager::Instance().GetHeroData(hero), &HeroDataVO::hero_soul);
}

// Looks of a hero share his souls.
int32_t OwnerOf(int32_t soul) {
    return FieldOf(CardConfigManager::Instance().GetHeroSoulVO(soul), &HeroSoulVO::hero_id);
}

}  // namespace

void TowerHeroSoulInfoUI::SetData(int32_t soul, const SoulState& state) {
    const HeroSoulVO* row = CardConfigManager::Instance().GetHeroSoulVO(soul);
    score_text->SetValue(engine::Concat(state.Score()));
    base_buff_text->SetValue(row ? SoulTexts::Describe(row->base_trigger_id) : "");
    FillLater(buffListAdapter,
              [this, rows = SoulBuffRow::Of(soul, state)] { buffListAdapter->SetData(rows); });
}

// ---- the page

void TowerHeroSoulUI::OnShow() {
    TowerScreen::OnShow();
    Listen(open_buff_button, Bind<&TowerHeroSoulUI::OpenBuffUI>(this));
    Listen(close_buff_button, Bind<&TowerHeroSoulUI::CloseBuffUI>(this));
    for (size_t slot = 0; slot < items.size(); ++slot) {
        if (items[slot])
            items[slot]->tapped =
                engine::Callback<void()>([this, slot] { ChooseSoul(static_cast<int32_t>(slot)); });
    }
}

void TowerHeroSoulUI::Open(int32_t hero) {
    Object().SetActive(true);
    if (std::exchange(hero_, hero) != hero) ForgetChosen();
    UpdateSoulList();
}

void TowerHeroSoulUI::Close() {
    ForgetChosen();
    Object().SetActive(false);
}

void TowerHeroSoulUI::UpdateSoulList() {
    const std::vector<int32_t>& souls = SoulsOf(hero_);
    TowerHeroSoulInfo known;
    Climb().GetHeroSoulInfo(hero_, known);
    for (size_t i = 0; i < items.size(); ++i) {
        items[i].SetActive(i < souls.size());
        if (i >= souls.size()) continue;
        const auto slot = static_cast<int32_t>(i);
        const int32_t owner = OwnerOf(souls[i]);
        items[i]->SetData({.soul = souls[i],
                           .hero_level = Climb().GetHeroLevel(owner) + 1,
                           .is_open = (known.slot_unlock >> slot & 1) != 0,
                           .state = SoulState::Of(Climb().GetHeroSoulInfo(owner, slot))});
    }
    none_text.SetActive(souls.empty());
    open_buff_button.SetActive(!souls.empty());
    if (souls.empty()) {
        buff_list_gob.SetActive(false);
    } else if (current_soul_index_ != none || !is_hand_close_) {
        ChooseSoul(std::max(current_soul_index_, 0));
    } else {
        Mark();
    }
}

void TowerHeroSoulUI::ChooseSoul(int32_t slot) {
    const std::vector<int32_t>& souls = SoulsOf(hero_);
    if (static_cast<size_t>(slot) >= souls.size()) return;
    current_soul_index_ = slot;
    OpenBuffUI();
    const int32_t soul = souls[static_cast<size_t>(slot)];
    soulInfoUI->SetData(soul, SoulState::Of(Climb().GetHeroSoulInfo(OwnerOf(soul), slot)));
    Mark();
}

void TowerHeroSoulUI::OpenBuffUI() {
    buff_list_gob.SetActive(true);
    is_hand_close_ = false;
}

void TowerHeroSoulUI::CloseBuffUI() {
    buff_list_gob.SetActive(false);
    ForgetChosen();
    is_hand_close_ = true;
    Mark();
}

void TowerHeroSoulUI::Mark() {
    for (size_t i = 0; i < items.size(); ++i) items[i]->Mark(static_cast<int32_t>(i) == current_soul_index_);
    EVENT_DEFINE::CHOOSE_SOUL_ITEM.Raise();
}

}  // namespace game
