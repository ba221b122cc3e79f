#pragma once

#include <cstdint>

#include "base/event.h"

namespace game {

struct BattleEnd;

// What the dragon of a raid does. Scripts know it by these numbers.
enum class DragonState : int32_t { NONE = -1, ENTRY = 0, LEAVE = 1, INVINCIBLE = 2, ROAR = 3, STAND = 4 };

// How a room of a raid ends, by its level and phase: somebody says what follows, the dragon shows itself, or
// what was defended falls. False when there's nothing to wait for.
bool PlayRaidFinale(const BattleEnd& end);

}  // namespace game

namespace game::EVENT_DEFINE {

EVENT(RAID_BATTLE_SHOW_TIPS, int32_t)  // the number of one
EVENT(RAID_BATTLE_HIDE_TIPS)
EVENT(RAID_DRAGON_CHAGNE_STATE, DragonState)
EVENT(RAID_SHOW_TORCH_EFFECT, int32_t)  // how many burn
EVENT(RAID_CRYSTAL_CLOSE, bool)         // whether the other room still fights

}  // namespace game::EVENT_DEFINE
