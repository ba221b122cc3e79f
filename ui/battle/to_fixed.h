#pragma once

#include <cmath>

#include "engine/math/fixed_vector.h"
#include "engine/math/vector.h"

namespace game {

// What the view tells the battle: the nearest of its numbers.
inline engine::Fixed ToFixed(float number) {
    return engine::Fixed::FromRaw(
        std::llround(std::ldexp(static_cast<double>(number), engine::Fixed::fraction_bits)));
}
inline engine::FixedVec3 ToFixed(engine::Vec3 point) {
    return {ToFixed(point.x), ToFixed(point.y), ToFixed(point.z)};
}

}  // namespace game
