#pragma once

#include "battle/loop/command_table.h"
#include "config/constants/game_mode.h"

namespace game {

// What players can do in battles of this mode. Nothing in a mode without battles.
CommandTable CommandsOf(GameMode mode);

}  // namespace game
