#pragma once

#include "engine/math/vector.h"

namespace engine {

// The view's space: y up, yaw 0 faces +z and yaw 90 faces +x, right = up x forward. Angles are degrees.
struct Quaternion {
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 1;

    constexpr bool operator==(const Quaternion&) const = default;

    // Roll (z) is applied first, then pitch (x), then yaw (y) about the world's up axis.
    static Quaternion FromEuler(Vec3 degrees);
    static Quaternion AngleAxis(float degrees, Vec3 axis);
    // A zero direction gives no rotation.
    static Quaternion Look(Vec3 forward, Vec3 up = {0, 1, 0});

    // Each component in 0 (inclusive) to 360 (exclusive).
    Vec3 ToEuler() const;
    Quaternion Inverse() const;
    Quaternion operator*(const Quaternion& b) const;
    Vec3 operator*(Vec3 v) const;
};

}  // namespace engine
