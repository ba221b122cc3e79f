#pragma once

#include <optional>

#include "engine/math/vector.h"

namespace engine {

// A box along the axes.
struct Bounds {
    Vec3 center;
    Vec3 extents;  // half its size

    constexpr Vec3 Min() const { return center - extents; }
    constexpr Vec3 Max() const { return center + extents; }
    constexpr bool operator==(const Bounds&) const = default;
};

struct Ray {
    Vec3 origin;
    Vec3 direction;

    // Distances count in lengths of the direction: for a turned box bring the ray into its space with
    // Matrix::Point and Matrix::Direction, and they stay what they are.
    constexpr Vec3 At(float distance) const { return origin + direction * distance; }
    // Where the ray enters the box; 0 when it starts inside.
    std::optional<float> Hit(const Bounds& box) const;
};

}  // namespace engine
