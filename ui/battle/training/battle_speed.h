#pragma once

#include <array>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Of a battle that is fought on this machine.
inline constexpr std::array battle_speeds = {1, 2, 4, 8};

// From now on, and the button of this speed is marked.
void SetBattleSpeed(int speed, const std::array<Widget<Button>, battle_speeds.size()>& buttons);
// One of a row of buttons is chosen.
template <size_t count>
void MarkButton(const std::array<Widget<Button>, count>& buttons, size_t chosen) {
    for (size_t i = 0; i < count; ++i)
        buttons[i]->SetStyle(i == chosen ? Button::Style::Chosen : Button::Style::Quiet);
}

}  // namespace game
