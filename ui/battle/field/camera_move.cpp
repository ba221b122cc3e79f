#include "ui/battle/field/camera_move.h"

#include <algorithm>

#include "app/services/setting_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "engine/render/world/camera.h"
#include "engine/scene/scene_object.h"
#include "ui/battle/field/battle_field.h"

namespace game {

using engine::Quaternion;
using engine::Vec3;

namespace {

// By the setting: far, middle, near.
constexpr float distances[] = {0, -10, -20};
constexpr float usual_pitch = 44;
constexpr float usual_height = 24;

}  // namespace

void CameraMove::OnCreate() {
    Component::OnCreate();
    Object().SetTag("MainCamera");
    engine::Camera& camera = Object().GetOrAdd<engine::Camera>();
    camera.field_of_view = 34;
    camera.near = 1;
    camera.far = 200;
    const int setting = SettingManager::Instance().Get(Option::camera_distance_type);
    distance_ = distances[std::clamp(setting, 0, 2)];
    if (!TakeRecord()) {
        Object().SetRotation(Quaternion::FromEuler({usual_pitch, 0, 0}));
        const Vec3 forward = Object().Forward();
        offset_ = BattleField::Instance().Middle() - forward * (usual_height / -forward.y);
    }
    OnStep();
}

bool CameraMove::TakeRecord() {
    if (!cameras_) return false;
    const BattleUserDBManager& battle = BattleUserDBManager::Instance();
    const std::vector<int32_t>& sites = battle.userDB.sites;
    const auto own = std::find(sites.begin(), sites.end(), battle.current_session_id.Get());
    const auto seat = static_cast<size_t>(own - sites.begin());
    if (own == sites.end() || seat >= cameras_->default_transforms_pos.size()) return false;
    const CVector3* place = cameras_->default_transforms_pos[seat].Find(seat);
    const CVector3* degrees = cameras_->default_transforms_euler_angles.Find(seat);
    if (!place || !degrees) return false;
    offset_ = BattleField::Instance().ToWorld(*place);
    Object().SetRotation(Quaternion::FromEuler({degrees->x, degrees->y, degrees->z}));
    return true;
}

void CameraMove::OnStep() {
    Component::OnStep();
    Object().SetPosition(offset_ - Object().Forward() * distance_);
}

}  // namespace game
