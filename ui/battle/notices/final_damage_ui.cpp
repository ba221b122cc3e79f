#include "ui/battle/notices/final_damage_ui.h"

#include <string>
#include <utility>

#include "app/text/text_of.h"
#include "config/constants/battle_define.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(FinalDamageUI, In(state_1, state_text_1), state_2);

void FinalDamageUI::OnShow() {
    BasicUIScreen::OnShow();
    last_second_ = -1;
    state_1.SetActive(true);
    state_2.SetActive(false);
}

void FinalDamageUI::Open(int32_t frames) {
    Close();
    showtime_ = static_cast<float>(frames) / BATTLE_DEFINE::FRAME_RATE;
    Object().SetActive(true);
}

void FinalDamageUI::Close() {
    Object().SetActive(false);
}

void FinalDamageUI::OnStep() {
    BasicUIScreen::OnStep();
    constexpr float arrival = 3;  // seconds
    const auto second = static_cast<int32_t>(showtime_);
    if (state_1.Active() && std::exchange(last_second_, second) != second) {
        state_text_1->SetValue(TextOf("FINAL_DAMAGE_COMES", {std::to_string(second)}));
    }
    showtime_ -= static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (showtime_ >= 0) return;
    if (state_2.Active()) return Close();
    showtime_ = arrival;
    state_1.SetActive(false);
    state_2.SetActive(true);
}

}  // namespace game
