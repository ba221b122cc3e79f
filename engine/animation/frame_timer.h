#pragma once

#include <cstdint>

#include "engine/scene/runtime.h"

namespace engine {

// For something that moves on in Phase::Animation: how much time it has had since the last time. What begins
// in the middle of a frame stands at its start in that frame.
class FrameTimer {
  public:
    FrameTimer() : begun_(Runtime::Current().Clock().frame) {}

    double Delta() const {
        const FrameClock& clock = Runtime::Current().Clock();
        return clock.frame == begun_ ? 0 : clock.delta;
    }

  private:
    int64_t begun_;
};

}  // namespace engine
