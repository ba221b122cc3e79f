#pragma once

#include "battle/commands/command_table.h"
#include "battle/loop/mode_family.h"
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

// The commands, and which modes understand them. Each table stands in the file of its name, behind the
// operations.
namespace command_rows {

using namespace ModeFamily;
using namespace MoreCommands;
using Code = FrameSyncActionType;

constexpr Modes towers = stone | tower;
constexpr Modes training_modes = gve_train | endless_train | bsyz_train | pvp_train;

extern const CommandRows alchemy, bench_heroes, challenges, chatter, equipment, equipment_drops,
    equipment_merge, equipment_purchase, hand_cast, hero_place, hero_shop, magic_formations, perks,
    player_skill, pool_shop, quitting, raid_choices, sharing, soul_shop, training, tutorial, vip, waves;

}  // namespace command_rows

}  // namespace game
