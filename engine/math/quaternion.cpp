#include "engine/math/quaternion.h"

#include <numbers>

namespace engine {

namespace {

constexpr float degrees = std::numbers::pi_v<float> / 180;

float Wrap(float angle) {
    const float wrapped = std::fmod(angle, 360.0f);
    const float positive = wrapped < 0 ? wrapped + 360 : wrapped;
    return positive < 360 ? positive : 0;  // a tiny negative angle rounds up to 360
}

Quaternion FromAxes(Vec3 right, Vec3 up, Vec3 forward) {
    // The largest component is found first, so that nothing is divided by a small one.
    const float x = 1 + right.x - up.y - forward.z;
    const float y = 1 - right.x + up.y - forward.z;
    const float z = 1 - right.x - up.y + forward.z;
    const float w = 1 + right.x + up.y + forward.z;
    const float largest = std::max({x, y, z, w});
    const float scale = 0.5f / std::sqrt(largest);
    const float yz = up.z - forward.y;
    const float zx = forward.x - right.z;
    const float xy = right.y - up.x;
    if (largest == w) return {yz * scale, zx * scale, xy * scale, w * scale};
    if (largest == x) return {x * scale, (right.y + up.x) * scale, (forward.x + right.z) * scale, yz * scale};
    if (largest == y) return {(right.y + up.x) * scale, y * scale, (up.z + forward.y) * scale, zx * scale};
    return {(forward.x + right.z) * scale, (up.z + forward.y) * scale, z * scale, xy * scale};
}

}  // namespace

Quaternion Quaternion::FromEuler(Vec3 angles) {
    return AngleAxis(angles.y, {0, 1, 0}) * AngleAxis(angles.x, {1, 0, 0}) * AngleAxis(angles.z, {0, 0, 1});
}

Quaternion Quaternion::AngleAxis(float angle, Vec3 axis) {
    const Vec3 v = Normalized(axis) * std::sin(angle * degrees / 2);
    return {v.x, v.y, v.z, std::cos(angle * degrees / 2)};
}

Quaternion Quaternion::Look(Vec3 forward, Vec3 up) {
    forward = Normalized(forward);
    if (forward == Vec3()) return {};
    Vec3 right = Normalized(Cross(up, forward));
    // Straight along the up axis any right will do.
    if (right == Vec3())
        right =
            Normalized(Cross(std::abs(forward.y) > 0.9f ? Vec3(0, 0, -forward.y) : Vec3(0, 1, 0), forward));
    return FromAxes(right, Cross(forward, right), forward);
}

Vec3 Quaternion::ToEuler() const {
    const Vec3 right = *this * Vec3(1, 0, 0);
    const Vec3 up = *this * Vec3(0, 1, 0);
    const Vec3 forward = *this * Vec3(0, 0, 1);
    const float level = std::hypot(forward.x, forward.z);
    const float pitch = std::atan2(-forward.y, level);
    // Straight up or down yaw and roll turn about the same axis: all of it counts as yaw.
    const bool locked = level < 1e-6f;
    const float yaw = locked ? std::atan2(-right.z, right.x) : std::atan2(forward.x, forward.z);
    const float roll = locked ? 0 : std::atan2(right.y, up.y);
    return {Wrap(pitch / degrees), Wrap(yaw / degrees), Wrap(roll / degrees)};
}

Quaternion Quaternion::Inverse() const {
    return {-x, -y, -z, w};
}

Quaternion Quaternion::operator*(const Quaternion& b) const {
    return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y - x * b.z + y * b.w + z * b.x,
            w * b.z + x * b.y - y * b.x + z * b.w, w * b.w - x * b.x - y * b.y - z * b.z};
}

Vec3 Quaternion::operator*(Vec3 v) const {
    const Vec3 axis{x, y, z};
    const Vec3 turn = Cross(axis, v) * 2;
    return v + turn * w + Cross(axis, turn);
}

}  // namespace engine
