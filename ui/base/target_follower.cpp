#include "ui/base/target_follower.h"

#include <cmath>

#include "engine/ui/canvas.h"

namespace game {

using engine::Vec2;

void TargetFollower::Follow(ScreenTarget target, Vec2 offset) {
    target_ = std::move(target);
    offset_ = offset;
    follows_ = true;
    if (Attached()) OnLateStep();
}

void TargetFollower::Stop() {
    follows_ = false;
}

void TargetFollower::OnLateStep() {
    if (!follows_) return;
    // Far outside of the screen nobody sees or touches the widget. If it were hidden, it would look for its
    // target no more.
    constexpr Vec2 nowhere = {-1e5f, -1e5f};
    const auto* canvas = Object().GetAbove<engine::Canvas>();
    const std::optional<engine::Rect> seen = target_.Find();
    const Vec2 place = seen ? seen->Center() + offset_ * (canvas ? canvas->Scale() : 1) : nowhere;
    const engine::Vec3 wanted = {std::round(place.x), std::round(place.y), Object().Position().z};
    if (Object().Position() != wanted) Object().SetPosition(wanted);  // else all of its canvas is laid out
}

}  // namespace game
