#pragma once

#include "engine/math/fixed.h"

namespace engine {

struct FixedVec2 {
    Fixed x;
    Fixed y;

    constexpr FixedVec2 operator+(FixedVec2 b) const { return {x + b.x, y + b.y}; }
    constexpr FixedVec2 operator-(FixedVec2 b) const { return {x - b.x, y - b.y}; }
    constexpr FixedVec2 operator*(Fixed s) const { return {x * s, y * s}; }
    constexpr bool operator==(const FixedVec2&) const = default;
};

struct FixedVec3 {
    Fixed x;
    Fixed y;
    Fixed z;

    constexpr FixedVec3 operator+(FixedVec3 b) const { return {x + b.x, y + b.y, z + b.z}; }
    constexpr FixedVec3 operator-(FixedVec3 b) const { return {x - b.x, y - b.y, z - b.z}; }
    constexpr FixedVec3 operator*(Fixed s) const { return {x * s, y * s, z * s}; }
    constexpr bool operator==(const FixedVec3&) const = default;
};

}  // namespace engine
