#include "ui/heroes/souls/shown_souls_ui.h"

#include <algorithm>

#include "config/managers/heroes/card_config_manager.h"
#include "engine/core/text.h"
#include "ui/heroes/hero_events.h"

namespace game {

FIELDS(ShownSoulUI, score_text, base_buff_text, buffListAdapter);
FIELDS(ShownSoulsUI, items, Hidden(none_text), open_buff_button,
       In(buff_list_gob, soulInfoUI, close_buff_button));

void ShownSoulUI::SetData(int32_t soul, const std::vector<SoulBuffRow::Shown>& places,
                          const SoulState& state) {
    score_text->SetValue(engine::Concat(state.Score()));
    base_buff_text->SetValue(SoulTexts::DescribeSoul(soul, state));
    FillLater(buffListAdapter, [this, places] { buffListAdapter->SetData(places); });
}

void ShownSoulsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(open_buff_button, [this] { ChooseSoul(std::max(current_soul_index_, 0)); });
    Listen(close_buff_button, Bind<&ShownSoulsUI::CloseBuffUI>(this));
    for (size_t slot = 0; slot < items.size(); ++slot) {
        if (items[slot])
            items[slot]->tapped = Callback<void()>([this, slot] { ChooseSoul(static_cast<int32_t>(slot)); });
    }
}

void ShownSoulsUI::Open(int32_t hero) {
    Object().SetActive(true);
    hero_ = hero;
    current_soul_index_ = none;
    const std::vector<int32_t>& souls = SoulsOf(hero);
    for (size_t i = 0; i < items.size(); ++i) {
        items[i].SetActive(i < souls.size());
        if (i < souls.size()) items[i]->SetData(SoulAt(souls[i], static_cast<int32_t>(i)));
    }
    none_text.SetActive(souls.empty());
    open_buff_button.SetActive(!souls.empty());
    if (souls.empty()) {
        buff_list_gob.SetActive(false);
    } else if (is_hand_close_) {
        Mark();
    } else {
        ChooseSoul(0);
    }
}

void ShownSoulsUI::ChooseSoul(int32_t slot) {
    const std::vector<int32_t>& souls = SoulsOf(hero_);
    if (static_cast<size_t>(slot) >= souls.size()) return;
    current_soul_index_ = slot;
    OpenBuffUI();
    ShowSoul(SoulAt(souls[static_cast<size_t>(slot)], slot));
    Mark();
}

void ShownSoulsUI::ShowSoul(const SoulRow::Shown& soul) {
    soulInfoUI->SetData(soul.soul, SoulBuffRow::Of(soul.soul, soul.state), soul.state);
}

void ShownSoulsUI::OpenBuffUI() {
    buff_list_gob.SetActive(true);
    is_hand_close_ = false;
}

void ShownSoulsUI::CloseBuffUI() {
    buff_list_gob.SetActive(false);
    current_soul_index_ = none;
    is_hand_close_ = true;
    Mark();
}

void ShownSoulsUI::Mark() {
    for (size_t i = 0; i < items.size(); ++i) items[i]->Mark(static_cast<int32_t>(i) == current_soul_index_);
    EVENT_DEFINE::CHOOSE_SOUL_ITEM.Raise();
}

}  // namespace game
