#pragma once

#include <array>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Speeds of a battle that runs on this machine.
inline constexpr std::array battle_speeds = {1, 2, 4, 8};

// Sets the speed, and marks its button.
void SetBattleSpeed(int speed, const std::array<Widget<Button>, battle_speeds.size()>& buttons);
// Marks one of a row of buttons as chosen.
template <size_t count>
void MarkButton(const std::array<Widget<Button>, count>& buttons, size_t chosen) {
    for (size_t i = 0; i < count; ++i)
        buttons[i]->SetStyle(i == chosen ? Button::Style::Chosen : Button::Style::Quiet);
}

}  // namespace game
