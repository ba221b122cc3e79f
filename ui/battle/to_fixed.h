#pragma once

#include <cmath>

#include "engine/math/fixed_vector.h"
#include "engine/math/vector.h"

namespace game {

// Converts a number of the view for the battle, to the nearest one that it has.
inline engine::Fixed ToFixed(float number) {
    return engine::Fixed::FromRaw(
        std::llround(std::ldexp(static_cast<double>(number), engine::Fixed::fraction_bits)));
}
inline engine::FixedVec3 ToFixed(engine::Vec3 point) {
    return {ToFixed(point.x), ToFixed(point.y), ToFixed(point.z)};
}

// Converts a length for commands, which count in hundredths; rounds towards zero.
inline int32_t Hundredths(engine::Fixed length) {
    return static_cast<int32_t>(length.ToFloat() * 100);
}

}  // namespace game
