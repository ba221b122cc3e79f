#pragma once

#include <string>

#include "app/stores/people/player_card.h"
#include "ui/base/player_name.h"

namespace game {

// Shows the name in the colour that the player wears.
inline void ShowPlayerName(const Widget<Text>& text, const std::string& name, const Ornaments& ornaments) {
    ShowPlayerName(text, name, Worn(ornaments, OrnamentKind::name_color));
}

}  // namespace game
