#include "ui/base/target_follower.h"

#include <cmath>
#include <utility>

#include "engine/render/world/camera.h"
#include "engine/ui/canvas.h"

namespace game {

using engine::Canvas;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;

namespace {

SceneObject* FindOnCanvases(const std::string& path) {
    const std::vector<Canvas*>& canvases = Canvas::All();
    for (size_t i = canvases.size(); i > 0; --i) {
        if (SceneObject* found = canvases[i - 1]->Object().Find(path)) return found;
    }
    return nullptr;
}

std::optional<Vec2> PixelOf(Vec3 world_point) {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return {};
    const Vec3 seen = camera->ToScreen(world_point);
    return seen.z > 0 ? std::optional(seen.XY()) : std::nullopt;
}

std::optional<Vec2> PixelOf(const SceneObject& target) {
    if (!target.Visible()) return {};
    auto* canvas = target.GetAbove<Canvas>();
    if (!canvas) return PixelOf(target.Position());
    canvas->LayOut();
    const engine::Area* area = engine::Area::Of(target);
    return area ? area->ScreenRect().Center() : target.Position().XY();
}

}  // namespace

void TargetFollower::Follow(std::string path, Vec2 offset) {
    path_ = std::move(path);
    Start({}, {}, offset);
}

void TargetFollower::Follow(const Ref<SceneObject>& target, Vec2 offset) {
    path_.clear();
    Start(target, {}, offset);
}

void TargetFollower::Follow(Vec3 world_point, Vec2 offset) {
    Follow([world_point] { return std::optional(world_point); }, offset);
}

void TargetFollower::Follow(Place unit, Vec2 offset) {
    path_.clear();
    Start({}, std::move(unit), offset);
}

void TargetFollower::Start(const Ref<SceneObject>& target, Place place, Vec2 offset) {
    target_ = target;
    place_ = std::move(place);
    offset_ = offset;
    follows_ = true;
    if (Attached()) OnLateStep();
}

void TargetFollower::Stop() {
    follows_ = false;
}

std::optional<Vec2> TargetFollower::PixelOfTarget() {
    if (place_) {
        const std::optional<Vec3> point = place_();
        return point ? PixelOf(*point) : std::nullopt;
    }
    if (!target_ && !path_.empty()) target_ = FindOnCanvases(path_);
    return target_ ? PixelOf(*target_) : std::nullopt;
}

void TargetFollower::OnLateStep() {
    if (!follows_) return;
    // Far outside nobody sees or touches it. Hidden, it would look for its target no more.
    constexpr Vec2 nowhere = {-1e5f, -1e5f};
    const auto* canvas = Object().GetAbove<Canvas>();
    const std::optional<Vec2> pixel = PixelOfTarget();
    const Vec2 place = pixel ? *pixel + offset_ * (canvas ? canvas->Scale() : 1) : nowhere;
    Object().SetPosition({std::round(place.x), std::round(place.y), Object().Position().z});
}

}  // namespace game
