/*
 * Turns the name of a clip and a time into a pose, and writes it to the body. Show takes the first
 * row of poses whose word is in the name, or else Breathe, and turns the pose afterwards if the
 * room is flat. It writes position, rotation and scale in full each time, so nothing is left over
 * from the pose before.
 */
#include "engine/animation/plain_motion.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/math/quaternion.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

struct Pose {
    Vec3 offset = {};  // in heights of the figure
    Vec3 degrees = {};
    Vec3 scale = {1, 1, 1};
};

// 0, up to 1 and back, once a clip.
float Arc(double time) {
    // Only the fraction counts: 0.25 and 1.25 both give sin(pi / 4), about 0.71.
    return std::sin(static_cast<float>(time - std::floor(time)) * std::numbers::pi_v<float>);
}

Pose Breathe(double time) {
    const float breath = 0.03f * Arc(time);
    return {.scale = {1 - breath, 1 + breath, 1 - breath}};
}
Pose Hop(double time) {
    return {.offset = {0, 0.35f * Arc(time), 0}};
}
Pose Trot(double time) {
    return {.offset = {0, 0.08f * Arc(time * 3), 0}, .degrees = {8, 0, 0}};
}
Pose Lunge(double time) {
    return {.offset = {0, 0, 0.3f * Arc(time)}, .degrees = {25 * Arc(time), 0, 0}};
}
Pose FallOver(double time) {
    // It lies flat from the middle of the clip on and stays so, as the time isn't wrapped.
    return {.degrees = {-90 * static_cast<float>(std::min(1.0, time * 2)), 0, 0}};
}
Pose Appear(double time) {
    const float size = std::max(0.05f, static_cast<float>(std::min(1.0, time * 2)));
    return {.scale = {size, size, size}};
}

// The order decides when several words fit: "attack_run" trots, since "run" stands first.
constexpr struct {
    std::string_view word;
    Pose (*pose)(double time);
} poses[] = {
    {"run", Trot},     {"walk", Trot},    {"jump", Hop},      {"happy", Hop},
    {"show", Hop},     {"dianji", Hop},   {"attack", Lunge},  {"skill", Lunge},
    {"strike", Lunge}, {"die", FallOver}, {"summon", Appear}, {"ent", Appear},
};

}  // namespace

void PlainMotion::Show(std::string_view name, double time) const {
    SceneObject* const body = body_.Get();
    if (!body) return;
    const auto* row = std::find_if(std::begin(poses), std::end(poses), [&](const auto& candidate) {
        return name.find(candidate.word) != std::string_view::npos;
    });
    Pose pose = (row != std::end(poses) ? row->pose : Breathe)(time);
    if (room_ == Room::Flat) {
        // Forwards becomes right, and a pitch becomes a roll with the opposite sign: a lunge of
        // 0.3 and 25 degrees ends as x 0.3 and z -25.
        pose.offset = {pose.offset.z, pose.offset.y, 0};
        pose.degrees = {0, 0, -pose.degrees.x};
        pose.scale = {pose.scale.y, pose.scale.y, 1};
    }
    body->SetLocalPosition(pose.offset * size_);
    body->SetLocalRotation(Quaternion::FromEuler(pose.degrees));
    body->SetLocalScale(pose.scale);
}

void PlainMotion::Follow(const CopyMap& copies) {
    copies.Follow(body_);
}

}  // namespace engine
