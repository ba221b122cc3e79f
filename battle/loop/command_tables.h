#pragma once

#include "battle/loop/command_table.h"
#include "config/constants/game_mode.h"

namespace game {

// What some modes understand beside the commands of their family (ModeFamily), a bit each.
namespace MoreCommands {
inline constexpr Modes none = 0;
inline constexpr Modes gve_train = 1 << 13;
inline constexpr Modes endless_train = 1 << 14;
inline constexpr Modes bsyz_train = 1 << 15;
inline constexpr Modes pvp_train = 1 << 16;
inline constexpr Modes gve_tutorial = 1 << 17;
inline constexpr Modes endless_replay = 1 << 18;
}  // namespace MoreCommands

// What players can do in battles of this mode. Nothing in a mode without battles.
CommandTable CommandsOf(GameMode mode);

}  // namespace game
