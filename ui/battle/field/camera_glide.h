#pragma once

#include <algorithm>

#include "engine/math/vector.h"

namespace game {

// How much of the way is still ahead after this step, for what moves straight on and arrives when its time is
// over.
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
