#pragma once

#include <array>

#include "engine/math/matrix.h"

namespace engine {

struct Plane {
    Vec3 normal;         // of length 1
    float distance = 0;  // of the plane from the origin, against the normal

    // Below zero behind the plane.
    constexpr float Height(Vec3 point) const { return distance + Dot(normal, point); }
};

// What a camera sees lies in front of all six.
using Frustum = std::array<Plane, 6>;

// Takes the projection times the view, that is what turns a place in the world into one in the picture.
Frustum FrustumOf(const Matrix& world_to_picture);

}  // namespace engine
