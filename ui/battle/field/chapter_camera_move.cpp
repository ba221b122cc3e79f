#include "ui/battle/field/chapter_camera_move.h"

#include <algorithm>
#include <utility>

#include "engine/render/display.h"
#include "engine/render/world/camera.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "ui/battle/field/camera_events.h"
#include "ui/battle/field/camera_glide.h"

namespace game {

using engine::Vec3;

namespace {

constexpr float left_end = 0, right_end = 200;

}  // namespace

void ChapterCameraMove::OnCreate() {
    PulledCamera::OnCreate();
    Object().GetOrAdd<engine::Camera>().order = -1;
    InitCamera();
    offset_ = map_place_ = start_.place;
}

void ChapterCameraMove::Look(const CameraPose& pose) {
    Object().SetPosition(pose.place);
    Object().SetRotation(engine::Quaternion::FromEuler(pose.degrees));
    now_ = pose;
}

void ChapterCameraMove::InitCamera() {
    Look(start_);
}

void ChapterCameraMove::LeaveMap(int32_t chapter) {
    if (chapter != 0 && chapter_ == 0) map_place_ = Object().Position();
}

void ChapterCameraMove::SetTarget(int32_t chapter) {
    if (chapter < 0 || chapter >= static_cast<int32_t>(chapters_.size())) return;
    LeaveMap(chapter);
    Look(chapters_[static_cast<size_t>(chapter)]);
}

void ChapterCameraMove::MoveTarget(int32_t chapter, float seconds) {
    if (chapter < 0 || chapter >= static_cast<int32_t>(chapters_.size())) return;
    LeaveMap(chapter);
    if (chapter != 0) distance_ = 0;
    now_.place = Object().Position();
    target_ = chapters_[static_cast<size_t>(chapter)];
    if (chapter == 0) target_.place = map_place_;
    chapter_ = chapter;
    glide_left_ = std::max(seconds, 0.001f);
}

void ChapterCameraMove::SliderCameraScale(float distance) {
    ScaleIn(0.6f, distance);
}

void ChapterCameraMove::OnStep() {
    PulledCamera::OnStep();
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (glide_left_ > 0) return Glide(seconds);
    Pull();
    TellTouches();
    StepEye(seconds);
}

void ChapterCameraMove::Glide(float seconds) {
    const float ahead = PartAhead(glide_left_, seconds);
    Look({Lerp(target_.place, now_.place, ahead), Lerp(target_.degrees, now_.degrees, ahead)});
    if (glide_left_ > 0) return;
    offset_ = now_.place + Object().Forward() * distance_;
    constexpr float rest = 0.2f;
    CallLater(rest, engine::Bind<&ChapterCameraMove::TellArrival>(this));
}

void ChapterCameraMove::TellArrival() {
    EVENT_DEFINE::CHAPTER_CAMERA_MOVE_FINISH.Raise(chapter_);
}

// While the map is pulled, its chapters aren't pressed.
void ChapterCameraMove::TellTouches() {
    const bool is_held = engine::Display::Exists() && engine::Display::Current().CurrentInput().held;
    const bool is_pulled = is_held && HasBeenPulled();
    if (std::exchange(was_pulled_, is_pulled) != is_pulled) EVENT_DEFINE::CHAPTER_CAN_TOUCH.Raise(!is_pulled);
}

Vec3 ChapterCameraMove::Limited(Vec3 offset) const {
    return {std::clamp(offset.x, left_end, right_end), offset_.y, offset_.z};
}

}  // namespace game
