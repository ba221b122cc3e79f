#pragma once

#include "engine/math/frustum.h"
#include "engine/math/matrix.h"
#include "engine/math/quaternion.h"
#include "engine/math/ray.h"
#include "engine/math/vector.h"

namespace engine {

// From where the world is seen, and how much of it. Pixels count from the lower left corner of the picture;
// depths are distances in front of the eye, negative ones behind it.
struct Eye {
    Vec3 place = {};
    Quaternion rotation = {};
    Vec2 picture = {1280, 720};  // its size in pixels
    float field_of_view = 60;    // vertical, degrees
    // Width by height. A narrower picture shows as much from side to side as one of this shape.
    float narrowest = 0;
    bool orthographic = false;
    float orthographic_size = 5;  // half the height of what it sees
    float near = 0.3f;
    float far = 1000;
    Color background = Hex(0x0d1420);

    Vec3 Forward() const { return rotation * Vec3(0, 0, 1); }
    Matrix WorldToPicture() const;

    // x and y are pixels, z is the depth.
    Vec3 ToPixel(Vec3 world) const;
    Vec3 ToWorld(Vec2 pixel, float depth) const;
    // Through the pixel; its direction has the length 1.
    Ray RayThrough(Vec2 pixel) const;

    // From the middle of the picture to its corner, in its plane at depth 1. Without perspective, at any
    // depth.
    Vec2 HalfPicture() const;
};

}  // namespace engine
