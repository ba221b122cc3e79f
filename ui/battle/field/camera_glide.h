#pragma once

#include <algorithm>

#include "engine/math/vector.h"

namespace game {

// Takes a step off `seconds_left`, and returns which part of the way is still ahead: for whatever moves at an
// even speed and arrives when the time is over.
inline float PartAhead(float& seconds_left, float step) {
    const float before = seconds_left;
    seconds_left = std::max(0.0f, seconds_left - step);
    return before > 0 ? seconds_left / before : 0;
}

struct CameraGlide {
    engine::Vec3 target;
    float left = 0;  // seconds

    void Step(float seconds, engine::Vec3& place) { place = Lerp(target, place, PartAhead(left, seconds)); }
};

}  // namespace game
