#pragma once

#include "ui/base/basic_ui_screen.h"
#include "ui/players/player_card.h"

namespace game {

// Shows the emblem and the name of a player's guild on two widgets, or that he has none.
void ShowGuild(const Widget<Picture>& emblem, const Widget<Text>& name, const PlayerCard& card);

}  // namespace game
