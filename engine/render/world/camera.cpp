#include "engine/render/world/camera.h"

#include <algorithm>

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

Eye Camera::Sight() const {
    return {.place = Object().Position(),
            .rotation = Object().Rotation(),
            .picture = ScreenSize(),
            .field_of_view = field_of_view,
            .narrowest = narrowest,
            .orthographic = orthographic,
            .orthographic_size = orthographic_size,
            .near = near,
            .far = far,
            .background = background};
}

}  // namespace engine
