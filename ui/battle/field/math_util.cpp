#include "ui/battle/field/math_util.h"

#include <cmath>

namespace game {

using engine::Vec3;

Vec3 MathUtil::MoveTowards(Vec3 from, Vec3 to, float distance) {
    const Vec3 way = to - from;
    const float length = Length(way);
    return length <= distance || length <= 0 ? to : from + way / length * distance;
}

Vec3 MathUtil::OrthoNormalVectorFast(Vec3 direction) {
    constexpr float steep = 0.70710677f;
    // Uses the two larger sides, so that the length is never near 0.
    if (std::abs(direction.z) > steep) {
        const float length = std::hypot(direction.y, direction.z);
        return {0, -direction.z / length, direction.y / length};
    }
    const float length = std::hypot(direction.x, direction.y);
    return {-direction.y / length, direction.x / length, 0};
}

}  // namespace game
