#include "engine/math/quaternion.h"

#include <numbers>

namespace engine {

namespace {

constexpr float radians = std::numbers::pi_v<float> / 180;  // in a degree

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

Quaternion Quaternion::FromEuler(Vec3 degrees) {
    return AngleAxis(degrees.y, {0, 1, 0}) * AngleAxis(degrees.x, {1, 0, 0}) *
           AngleAxis(degrees.z, {0, 0, 1});
}

Quaternion Quaternion::AngleAxis(float degrees, Vec3 axis) {
    const Vec3 v = Normalized(axis) * std::sin(degrees * radians / 2);
    return {v.x, v.y, v.z, std::cos(degrees * radians / 2)};
}

Quaternion Quaternion::Look(Vec3 forward, Vec3 up) {
    forward = Normalized(forward);
    if (forward == Vec3()) return {};
    Vec3 right = Normalized(Cross(up, forward));
    // Along the up axis any right will do.
    if (right == Vec3()) {
        right = Normalized(Cross(forward, std::abs(forward.x) < 0.9F ? Vec3(1, 0, 0) : Vec3(0, 1, 0)));
    }
    return FromAxes(right, Cross(forward, right), forward);
}

Vec3 Quaternion::ToEuler() const {
    const Vec3 forward = *this * Vec3(0, 0, 1);
    const float level = std::hypot(forward.x, forward.z);
    const float pitch = std::atan2(-forward.y, level) / radians;
    // Straight up or down yaw and roll turn about the same axis: all of it counts as yaw.
    const Vec3 right = *this * Vec3(1, 0, 0);
    const float yaw =
        (level < 1e-6F ? std::atan2(-right.z, right.x) : std::atan2(forward.x, forward.z)) / radians;
    // Roll is what the others leave, so that together they are exact even where yaw is not.
    const Quaternion rest = FromEuler({pitch, yaw, 0}).Inverse() * *this;
    const float roll = 2 * std::atan2(rest.z, rest.w) / radians;
    return {Wrap(pitch), Wrap(yaw), Wrap(roll)};
}

Quaternion Quaternion::Inverse() const {
    return {-x, -y, -z, w};
}

Quaternion Quaternion::operator*(const Quaternion& b) const {
    const Quaternion product{w * b.x + x * b.w + y * b.z - z * b.y, w * b.y - x * b.z + y * b.w + z * b.x,
                             w * b.z + x * b.y - y * b.x + z * b.w, w * b.w - x * b.x - y * b.y - z * b.z};
    // Keeps the length at 1, however often a rotation is turned further.
    const float square =
        product.x * product.x + product.y * product.y + product.z * product.z + product.w * product.w;
    const float scale = (3 - square) / 2;
    return {product.x * scale, product.y * scale, product.z * scale, product.w * scale};
}

Vec3 Quaternion::operator*(Vec3 v) const {
    const Vec3 axis{x, y, z};
    const Vec3 turn = Cross(axis, v) * 2;
    return v + turn * w + Cross(axis, turn);
}

}  // namespace engine
