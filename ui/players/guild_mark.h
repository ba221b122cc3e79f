#pragma once

#include "ui/base/basic_ui_screen.h"
#include "ui/players/player_card.h"

namespace game {

// The guild of a player on two widgets: its emblem and its name, or that he has none.
void ShowGuild(const Widget<Picture>& emblem, const Widget<Text>& name, const PlayerCard& card);

}  // namespace game
