#include "ui/battle/field/pulled_camera.h"

#include <algorithm>
#include <utility>

#include "engine/animation/tween.h"
#include "engine/render/display.h"
#include "engine/render/world/camera.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/pointer.h"
#include "ui/battle/field/camera_glide.h"
#include "ui/battle/hud/battle_board.h"

namespace game {

using engine::Vec2;
using engine::Vec3;

void PulledCamera::ScaleIn(float seconds, float distance) {
    target_distance_ = distance;
    scaling_left_ = seconds - scaling_left_;
}

void PulledCamera::Shake(Vec3 degrees) {
    constexpr float seconds = 0.2f, strength = 0.1f;
    constexpr int swings = 6;
    StopTweensOf(Object());
    Object().SetRotation(engine::Quaternion::FromEuler(degrees));
    PlayTween(
        ShakeRotation(Object(), Vec3(1, 1, 1) * strength, swings, seconds, engine::ShakeStrength::Constant));
}

void PulledCamera::GlideToHero(Vec3 target) {
    hero_target_ = target;
    hero_left_ = 1;
}

bool PulledCamera::StepToHero(float seconds) {
    if (hero_left_ <= 0) return false;
    hero_left_ -= 5 * seconds;
    offset_ = Lerp(hero_target_, offset_, std::clamp(hero_left_, 0.0f, 1.0f));
    return true;
}

void PulledCamera::Pull() {
    const engine::Camera* camera = Object().Get<engine::Camera>();
    if (!camera || !engine::Display::Exists()) return;
    const engine::Input& input = engine::Display::Current().CurrentInput();
    if (input.pressed) {
        began_on_widget_ = !BattleBoard::WidgetsAt(input.pointer).empty();
        has_been_pulled_ = false;
        pressed_at_ = input.pointer;
    }
    const bool has_two = input.touches.size() > 1 && !began_on_widget_;
    const float apart = has_two ? Distance(input.touches[0].position, input.touches[1].position) : 0;
    const float before = std::exchange(apart_, apart);
    if (has_two && before > 0) {
        Pinch(apart - before, static_cast<float>(engine::Runtime::Current().Clock().delta));
    }
    const bool pulls = input.held && !began_on_widget_ && !has_two;
    if (pulls && is_pulling_ && !input.pressed) PullTo(*camera, input.pointer);
    is_pulling_ = pulls;
    last_ = input.pointer;
}

void PulledCamera::Pinch(float, float) {}

// The points lie at depth -1, so behind the eye, where the picture is upside down: that makes the field
// follow the finger.
Vec3 PulledCamera::PulledBy(const engine::Camera& camera, Vec2 from, Vec2 to) const {
    return (camera.ToWorld(to, -1) - camera.ToWorld(from, -1)) * Object().Position().y;
}

void PulledCamera::PullTo(const engine::Camera& camera, Vec2 pixel) {
    has_been_pulled_ |= engine::Pointer::HasStrayed(pressed_at_, pixel);
    const Vec3 limited = Limited(offset_ + PulledBy(camera, last_, pixel));
    offset_ = {limited.x, offset_.y, limited.z};
}

void PulledCamera::StepEye(float seconds) {
    if (scaling_left_ > 0) {
        distance_ = engine::Lerp(target_distance_, distance_, PartAhead(scaling_left_, seconds));
    }
    Object().SetPosition(offset_ - Object().Forward() * distance_);
}

}  // namespace game
