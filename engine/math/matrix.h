#pragma once

#include <array>

#include "engine/math/quaternion.h"
#include "engine/math/vector.h"

namespace engine {

// Four columns, as the renderer takes them: right, up and forward (each times its scale), then the position.
struct Matrix {
    std::array<float, 16> m = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    bool operator==(const Matrix&) const = default;

    static Matrix Placement(Vec3 position, const Quaternion& rotation, Vec3 scale);
    // Left-handed: +z goes into the picture.
    static Matrix Perspective(float vertical_degrees, float aspect, float near, float far);
    static Matrix Orthographic(Rect area, float near, float far);

    Matrix operator*(const Matrix& other) const;
    Vec3 Point(Vec3 p) const;      // with the position, divided by w where it is not 1
    Vec3 Direction(Vec3 d) const;  // without the position
    // Nothing to invert (a scale of zero): the identity.
    Matrix Inverse() const;
};

}  // namespace engine
