#include "engine/render/world/eye.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {

Vec2 Eye::HalfPicture() const {
    const float shape = picture.x / picture.y;
    const float height =
        orthographic ? orthographic_size : std::tan(field_of_view * std::numbers::pi_v<float> / 360);
    return Vec2{shape, 1} * (height * std::max(1.0f, narrowest / shape));
}

Matrix Eye::WorldToPicture() const {
    const Vec2 half = HalfPicture();
    const Matrix projection =
        orthographic ? Matrix::Orthographic({-half.x, -half.y, half.x * 2, half.y * 2}, near, far)
                     : Matrix::Perspective(std::atan(half.y) * 360 / std::numbers::pi_v<float>,
                                           half.x / half.y, near, far);
    return projection * Matrix::Placement(place, rotation, {1, 1, 1}).Inverse();
}

Vec3 Eye::ToPixel(Vec3 world) const {
    const Vec3 seen = rotation.Inverse() * (world - place);
    const Vec2 half = HalfPicture() * (orthographic || seen.z == 0 ? 1 : seen.z);
    return {(seen.x / half.x + 1) / 2 * picture.x, (seen.y / half.y + 1) / 2 * picture.y, seen.z};
}

Vec3 Eye::ToWorld(Vec2 pixel, float depth) const {
    const Vec2 half = HalfPicture() * (orthographic ? 1 : depth);
    const Vec3 seen = {(pixel.x / picture.x * 2 - 1) * half.x, (pixel.y / picture.y * 2 - 1) * half.y, depth};
    return place + rotation * seen;
}

Ray Eye::RayThrough(Vec2 pixel) const {
    const Vec3 origin = ToWorld(pixel, near);
    return {origin, Normalized(ToWorld(pixel, near + 1) - origin)};
}

}  // namespace engine
