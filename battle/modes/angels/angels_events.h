#pragma once

#include <cstdint>

#include "base/event.h"

namespace game::EVENT_DEFINE {

EVENT(ANGLE_AND_DEMON_START_READY)
EVENT(ANGLE_AND_DEMON_START_BATTLE)
// Within the battle: a side has no enemies left (AngleAndDemonState).
EVENT(ANGLE_AND_DEMON_UPDATE_GAME_STATE, int32_t)
EVENT(PVP_PHASE_TIPS, bool)           // whether the own side strikes
EVENT(CRYSTAL_ATTACK, bool, int32_t)  // whether blue strikes, frames until the next blow

// The crystal that is about to be struck, by x and z, and whether the player may look elsewhere then.
EVENT(CAMERA_MOVE_TO_CRYSTAL_DESTROY_POS, float, float, bool)

}  // namespace game::EVENT_DEFINE
