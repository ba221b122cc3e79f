#pragma once

#include <cstdint>

#include "engine/math/fixed.h"

namespace game {

// The clock of a battle: the frame that is being run, 30 a second.
class TimeUtils {
  public:
    // The length of a frame in seconds.
    static constexpr engine::Fixed dt = engine::Fixed::Of("0.0334");

    // 0 before the first frame, and after a battle. From any thread.
    static int32_t GetCurrentTimeIndex();
    // For the synchroniser of the frames alone.
    static void SetCurrentTimeIndex(int32_t value);
};

}  // namespace game
