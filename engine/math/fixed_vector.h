/*
 * Gives vectors of two and three fixed numbers their arithmetic, component by component, and
 * builds lengths and unit vectors on it. Distance and Normalized go through Length and so through
 * Hypot, while SquaredDistance takes the Dot of the difference and needs no root.
 */
#pragma once

#include "engine/math/fixed.h"

namespace engine {

struct FixedVec2 {
    Fixed x;
    Fixed y;

    constexpr FixedVec2 operator-() const { return {-x, -y}; }
    constexpr FixedVec2 operator+(FixedVec2 b) const { return {x + b.x, y + b.y}; }
    constexpr FixedVec2 operator-(FixedVec2 b) const { return {x - b.x, y - b.y}; }
    // Products round down, not toward zero: half of raw 1 is raw 0, but half of raw -1 stays raw
    // -1.
    constexpr FixedVec2 operator*(Fixed s) const { return {x * s, y * s}; }
    FixedVec2 operator/(Fixed s) const { return {x / s, y / s}; }
    constexpr FixedVec2& operator+=(FixedVec2 b) { return *this = *this + b; }
    constexpr FixedVec2& operator-=(FixedVec2 b) { return *this = *this - b; }
    constexpr bool operator==(const FixedVec2&) const = default;
};

struct FixedVec3 {
    Fixed x;
    Fixed y;
    Fixed z;

    // Its place on the ground.
    constexpr FixedVec2 XZ() const { return {x, z}; }

    constexpr FixedVec3 operator-() const { return {-x, -y, -z}; }
    constexpr FixedVec3 operator+(FixedVec3 b) const { return {x + b.x, y + b.y, z + b.z}; }
    constexpr FixedVec3 operator-(FixedVec3 b) const { return {x - b.x, y - b.y, z - b.z}; }
    constexpr FixedVec3 operator*(Fixed s) const { return {x * s, y * s, z * s}; }
    FixedVec3 operator/(Fixed s) const { return {x / s, y / s, z / s}; }
    constexpr FixedVec3& operator+=(FixedVec3 b) { return *this = *this + b; }
    constexpr FixedVec3& operator-=(FixedVec3 b) { return *this = *this - b; }
    constexpr bool operator==(const FixedVec3&) const = default;
};

constexpr Fixed Dot(FixedVec2 a, FixedVec2 b) {
    return a.x * b.x + a.y * b.y;
}
constexpr Fixed Dot(FixedVec3 a, FixedVec3 b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
inline Fixed Length(FixedVec2 v) {
    return Hypot(v.x, v.y);
}
inline Fixed Length(FixedVec3 v) {
    return Hypot(v.x, v.y, v.z);
}
inline Fixed Distance(FixedVec2 a, FixedVec2 b) {
    return Length(a - b);
}
inline Fixed Distance(FixedVec3 a, FixedVec3 b) {
    return Length(a - b);
}
// Quicker than the distance; to compare with the square of a range. Wraps from about 46,000 on.
constexpr Fixed SquaredDistance(FixedVec2 a, FixedVec2 b) {
    return Dot(a - b, a - b);
}
// Three terms reach the limit sooner: 30,000 along each axis makes 2,700,000,000, more than the
// whole part holds, though each square fits.
constexpr Fixed SquaredDistance(FixedVec3 a, FixedVec3 b) {
    return Dot(a - b, a - b);
}
// A zero vector stays zero.
inline FixedVec2 Normalized(FixedVec2 v) {
    // Without the check, 0 / 0 would make each component nan. Any other vector has a length of at
    // least raw 1, so the divisor is not zero.
    return v == FixedVec2() ? v : v / Length(v);
}
inline FixedVec3 Normalized(FixedVec3 v) {
    return v == FixedVec3() ? v : v / Length(v);
}

}  // namespace engine
