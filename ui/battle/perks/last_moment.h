#pragma once

#include <cstdint>

#include "battle/loop/time_utils.h"
#include "config/constants/battle_define.h"

namespace game {

// Whether a choice has to be sent now to arrive before this frame. Whoever has picked one out by then wants
// it, even if he hasn't confirmed it.
inline bool IsLastMoment(int32_t end) {
    const int32_t left = end - TimeUtils::GetCurrentTimeIndex();
    return left > 0 && left <= BATTLE_DEFINE::FRAME_RATE;
}

}  // namespace game
