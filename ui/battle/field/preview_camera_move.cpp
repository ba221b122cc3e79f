#include "ui/battle/field/preview_camera_move.h"

#include <algorithm>

#include "battle/combat/effect_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/teacher_define.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "ui/battle/field/camera_events.h"

namespace game {

using engine::Bind;
using engine::Vec3;

void PreviewCameraMove::OnCreate() {
    PulledCamera::OnCreate();
    using namespace EVENT_DEFINE;
    Listen(CAMER_SCALE, Bind<&PreviewCameraMove::Scale>(this));
    Listen(CLICK_HERO_MOVE_CAMERA, Bind<&PreviewCameraMove::ClickHeroMoveCamera>(this));
    Listen(FORCE_MOVE_CAMERA, Bind<&PreviewCameraMove::ForceMoveCamera>(this));
    Listen(CHANGE_PLAYER_INDEX, Bind<&PreviewCameraMove::SetData>(this));
    Listen(CAMERA_SHAKE, Bind<&PreviewCameraMove::ShakeAsAsked>(this));
    Listen(CHOOSE_SHOW_ICON, Bind<&PreviewCameraMove::PlayerMoveCamera>(this));
    SetData(0);
}

const PreviewCameraPos* PreviewCameraMove::Seat() const {
    const auto seat = static_cast<size_t>(player_index_);
    return seat < seats_.size() ? &seats_[seat] : nullptr;
}

void PreviewCameraMove::SetData(int32_t seat) {
    SetCameraOffset(seat);
    Scale(TEACHER_DEFINE::CAMERA_MID_VALUE);
}

void PreviewCameraMove::SetCameraOffset(int32_t seat) {
    if (seat < 0 || seat >= static_cast<int32_t>(seats_.size())) return;
    player_index_ = seat;
    const PreviewCameraPos& view = seats_[static_cast<size_t>(seat)];
    Object().SetRotation(engine::Quaternion::FromEuler(view.degrees));
    if (static_cast<size_t>(seat) < view.default_transforms.size()) {
        offset_ = view.default_transforms[static_cast<size_t>(seat)];
    }
}

void PreviewCameraMove::PlayerMoveCamera(int32_t session_id) {
    const PreviewCameraPos* view = Seat();
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const int place = players ? players->player_session_ids.GetReadOnlyArray().IndexOf(session_id) : -1;
    if (view && place >= 0 && place < static_cast<int>(view->default_transforms.size())) {
        offset_ = view->default_transforms[static_cast<size_t>(place)];
    }
}

void PreviewCameraMove::ClickHeroMoveCamera(Vec3 hero) {
    if (const PreviewCameraPos* view = Seat()) GlideToHero(hero + view->default_click_hero_transform);
}

void PreviewCameraMove::ForceMoveCamera(Vec3 place) {
    if (const PreviewCameraPos* view = Seat()) offset_ = place + view->default_click_hero_transform;
}

void PreviewCameraMove::ShakeAsAsked(float, float) {
    if (const PreviewCameraPos* view = Seat()) Shake(view->degrees);
}

void PreviewCameraMove::Pinch(float pixels, float seconds) {
    constexpr float nearest = -300, farthest = 200, a_second = 20;
    distance_ = std::clamp(distance_ - pixels * a_second * seconds, nearest, farthest);
}

Vec3 PreviewCameraMove::Limited(Vec3 offset) const {
    const PreviewCameraPos* view = Seat();
    if (!view) return offset;
    const Vec3 least = view->move_min_limit, most = view->move_max_limit;
    return {std::clamp(offset.x, least.x, std::max(least.x, most.x)), offset.y,
            std::clamp(offset.z, least.z, std::max(least.z, most.z))};
}

void PreviewCameraMove::OnStep() {
    PulledCamera::OnStep();
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (can_move_ && !StepToHero(seconds)) Pull();
    StepEye(seconds);
}

}  // namespace game
