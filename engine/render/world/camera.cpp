#include "engine/render/world/camera.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/render/display.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

std::vector<Camera*> visible_cameras;  // in the order of appearance

Vec2 ScreenSize() {
    if (!Display::Exists()) return {1280, 720};
    const Host& screen = Display::Current().Screen();
    return {static_cast<float>(screen.Width()), static_cast<float>(screen.Height())};
}

}  // namespace

void Camera::OnShow() {
    Component::OnShow();
    visible_cameras.push_back(this);
}

void Camera::OnHide() {
    std::erase(visible_cameras, this);
    Component::OnHide();
}

std::vector<Camera*> Camera::All() {
    std::vector<Camera*> cameras = visible_cameras;
    std::stable_sort(cameras.begin(), cameras.end(),
                     [](Camera* a, Camera* b) { return a->order < b->order; });
    return cameras;
}

Camera* Camera::Main() {
    const std::vector<Camera*> cameras = All();
    const auto tagged = std::find_if(cameras.begin(), cameras.end(),
                                     [](Camera* camera) { return camera->Object().Tag() == "MainCamera"; });
    if (tagged != cameras.end()) return *tagged;
    return cameras.empty() ? nullptr : cameras.front();
}

Vec2 Camera::HalfPicture() const {
    const Vec2 screen = ScreenSize();
    const float height =
        orthographic ? orthographic_size : std::tan(field_of_view * std::numbers::pi_v<float> / 360);
    return {height * screen.x / screen.y, height};
}

Matrix Camera::WorldToPicture() const {
    const Vec2 half = HalfPicture();
    const Matrix projection =
        orthographic ? Matrix::Orthographic({-half.x, -half.y, half.x * 2, half.y * 2}, near, far)
                     : Matrix::Perspective(field_of_view, half.x / half.y, near, far);
    const Matrix placement = Matrix::Placement(Object().Position(), Object().Rotation(), {1, 1, 1});
    return projection * placement.Inverse();
}

Vec3 Camera::ToScreen(Vec3 world) const {
    const Vec3 seen = Object().Rotation().Inverse() * (world - Object().Position());
    const Vec2 half = HalfPicture() * (orthographic || seen.z == 0 ? 1 : seen.z);
    const Vec2 screen = ScreenSize();
    return {(seen.x / half.x + 1) / 2 * screen.x, (seen.y / half.y + 1) / 2 * screen.y, seen.z};
}

Vec3 Camera::ToWorld(Vec2 pixel, float depth) const {
    const Vec2 screen = ScreenSize();
    const Vec2 half = HalfPicture() * (orthographic ? 1 : depth);
    const Vec3 seen = {(pixel.x / screen.x * 2 - 1) * half.x, (pixel.y / screen.y * 2 - 1) * half.y, depth};
    return Object().Position() + Object().Rotation() * seen;
}

Ray Camera::RayThrough(Vec2 pixel) const {
    const Vec3 origin = ToWorld(pixel, near);
    return {origin, Normalized(ToWorld(pixel, near + 1) - origin)};
}

}  // namespace engine
