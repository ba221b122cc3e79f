#pragma once

#include <span>

#include "battle/commands/command_table.h"
#include "battle/loop/mode_family.h"
#include "config/constants/game_mode.h"

namespace game {

// What some modes understand beside the commands of their family (ModeFamily), a bit each.
// The bits between are left for families to come.
namespace MoreCommands {
inline constexpr Modes none = 0;
inline constexpr Modes gve_train = 1 << 24;
inline constexpr Modes endless_train = 1 << 25;
inline constexpr Modes bsyz_train = 1 << 26;
inline constexpr Modes pvp_train = 1 << 27;
inline constexpr Modes gve_tutorial = 1 << 28;
inline constexpr Modes endless_replay = 1 << 29;
}  // namespace MoreCommands

// What players can do in battles of this mode. Nothing in a mode without battles.
CommandTable CommandsOf(GameMode mode);

// The rows of all families. The build finds those whose commands stand in a file *_commands.h: each has one
// constant of this type, named after it.
std::span<const CommandRows* const> CommandFamilies();

// What these rows are written with.
namespace command_rows {

using namespace ModeFamily;
using namespace MoreCommands;

constexpr Modes towers = stone | tower;
constexpr Modes training_modes = gve_train | endless_train | bsyz_train | pvp_train;

}  // namespace command_rows

}  // namespace game
