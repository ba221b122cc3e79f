#include "ui/battle/field/camera_move.h"

#include <algorithm>

#include "app/tutorials/story_dialogue_events.h"
#include "app/tutorials/story_dialogue_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "battle/combat/effect_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/constants/teacher_define.h"
#include "engine/render/world/camera.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/camera_events.h"

namespace game {

using engine::Bind;
using engine::Quaternion;
using engine::Vec3;

namespace {

constexpr float usual_pitch = 44;
constexpr float usual_height = 24;
constexpr float opening_height = 12;  // more than later
constexpr float opening_seconds = 1, crystal_seconds = 1;

// In the order of the player's setting.
constexpr float distances[] = {TEACHER_DEFINE::CAMERA_FAR_VALUE, TEACHER_DEFINE::CAMERA_MID_VALUE,
                               TEACHER_DEFINE::CAMERA_NEAR_VALUE};

// A place from a script; nothing if numbers are missing.
std::optional<Vec3> ReadPlace(const std::vector<float>& numbers) {
    if (numbers.size() < 3) return std::nullopt;
    return Vec3(numbers[0], numbers[1], numbers[2]);
}

}  // namespace

CameraMove* CameraMove::Current() {
    const engine::Camera* camera = engine::Camera::Main();
    return camera ? camera->Object().Get<CameraMove>() : nullptr;
}

void CameraMove::OnCreate() {
    Component::OnCreate();
    Object().SetTag("MainCamera");
    engine::Camera& camera = Object().GetOrAdd<engine::Camera>();
    camera.field_of_view = 34;
    camera.narrowest = 16.0f / 9;  // gates and castles stand at the sides
    camera.near = 1;
    camera.far = 200;

    const BattleUserDBManager& battle = BattleUserDBManager::Instance();
    const int32_t player = battle.current_session_id.Get();
    view_ = ViewOfSeat(player).value_or(UsualView(player));
    Object().SetRotation(Quaternion::FromEuler(view_.degrees));
    offset_ = view_.above;
    const auto own = view_.players.find(player);
    opening_ = {.target = own == view_.players.end() ? offset_ : own->second, .left = opening_seconds};
    if (is_there_) offset_ = opening_.target;
    Object().SetPosition(offset_);
    ListenToAll();
    TakeSetting(Option::camera_distance_type);
}

std::optional<CameraMove::View> CameraMove::ViewOfSeat(int32_t player) const {
    if (!cameras_) return std::nullopt;
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    const auto seat = static_cast<size_t>(std::find(sites.begin(), sites.end(), player) - sites.begin());
    if (seat >= sites.size() || seat >= cameras_->default_transforms_pos.size()) return std::nullopt;
    const CVector3* degrees = cameras_->default_transforms_euler_angles.Find(seat);
    const CVector3* above = cameras_->top_pos.Find(seat);
    const CVector3* hero = cameras_->default_click_hero_pos.Find(seat);
    const CVector3* least = cameras_->move_min_pos.Find(seat);
    const CVector3* most = cameras_->move_max_pos.Find(seat);
    if (!degrees) return std::nullopt;

    View view{.degrees = {degrees->x, degrees->y, degrees->z}};
    const BattleField& field = BattleField::Instance();
    for (size_t other = 0; other < sites.size(); ++other) {
        const CVector3* place = cameras_->default_transforms_pos[seat].Find(other);
        if (place && sites[other] != 0) view.players[sites[other]] = field.ToWorld(*place);
    }
    if (!view.players.contains(player)) return std::nullopt;
    const Vec3 own = view.players[player];
    view.above = above ? field.ToWorld(*above) : own;
    view.hero = hero ? field.ToWorld(*hero) : own - field.Middle();
    view.least = least ? field.ToWorld(*least) : own;
    view.most = most ? field.ToWorld(*most) : own;
    return view;
}

CameraMove::View CameraMove::UsualView(int32_t player) {
    View view{.degrees = {usual_pitch, 0, 0}};
    const Vec3 forward = Quaternion::FromEuler(view.degrees) * Vec3(0, 0, 1);
    view.hero = forward * (usual_height / forward.y);
    const BattleField& field = BattleField::Instance();
    const Vec3 middle = field.Middle() + view.hero;
    view.players[player] = middle;
    view.above = middle + Vec3(0, opening_height, 0);
    view.least = view.most = middle;
    for (const BattleField::Pad& pad : field.Pads()) {
        const Vec3 offset = pad.place + view.hero;
        view.least = {std::min(view.least.x, offset.x), 0, std::min(view.least.z, offset.z)};
        view.most = {std::max(view.most.x, offset.x), 0, std::max(view.most.z, offset.z)};
    }
    return view;
}

void CameraMove::ListenToAll() {
    const auto take = Bind<&CameraMove::TakeSetting>(this);
    SettingManager::Instance().changed.Add(take);
    WhenItEnds([take] { SettingManager::Instance().changed.Remove(take); });
    using namespace EVENT_DEFINE;
    Listen(CAMER_SCALE, Bind<&CameraMove::Scale>(this));
    Listen(CAMERA_SHAKE, Bind<&CameraMove::Shake>(this));
    Listen(CHOOSE_SHOW_ICON, Bind<&CameraMove::ShowPlayer>(this));
    Listen(CLICK_HERO_MOVE_CAMERA, Bind<&CameraMove::ClickHero>(this));
    Listen(FORCE_MOVE_CAMERA, Bind<&CameraMove::GoTo>(this));
    Listen(FORCE_SET_CAMERA, Bind<&CameraMove::ForceSetCamera>(this));
    Listen(MAP_CAMERA_MOVE, Bind<&CameraMove::MapMoveCamera>(this));
    Listen(TUTORIAL_CAMERA_MOVE, Bind<&CameraMove::MoveForTutorial>(this));
    Listen(TUTORIAL_CAMERA_ROTATE, Bind<&CameraMove::Rotate>(this));
    Listen(TUTORIAL_SET_CAMERA_CAN_MOVE, Bind<&CameraMove::SetCanMove>(this));
    Listen(STORYDIALOGUE_CAMERA_MOVE, Bind<&CameraMove::MoveForStory>(this));
    Listen(STORYDIALOGUE_CAMERA_CANMOVE, Bind<&CameraMove::SetCanMove>(this));
    Listen(CAMERA_MOVE_TO_CRYSTAL_DESTROY_POS, Bind<&CameraMove::GlideToCrystal>(this));
    Listen(RAID_CAMERA_MOVE_TO_CRYSTAL_DESTROY_POS, Bind<&CameraMove::GlideToRaidCrystal>(this));
    Listen(RAID_DRAGON_ATTACK_CAMERA_MOVE, Bind<&CameraMove::GlideToDragon>(this));
}

// ---- what others ask for

void CameraMove::TakeSetting(Option changed) {
    if (changed != Option::camera_distance_type || BattleUserDBManager::Instance().userDB.is_bsyz()) return;
    const int32_t setting = SettingManager::Instance().Get(changed);
    EVENT_DEFINE::CAMER_SCALE.Raise(distances[std::clamp(setting, 0, 2)]);
}

void CameraMove::ShowPlayer(int32_t player) {
    const auto found = view_.players.find(player);
    if (found == view_.players.end()) return;
    offset_ = found->second;
    if (can_move_) crystal_.left = 0;
}

void CameraMove::ClickHero(Vec3 hero) {
    GlideToHero(hero + view_.hero);
}

void CameraMove::GoTo(Vec3 place) {
    offset_ = place + view_.hero;
}

void CameraMove::ForceSetCamera(Vec3 place) {
    opening_.left = scaling_left_ = 0;
    offset_ = Limited({place.x, view_.hero.y, place.z});
}

void CameraMove::MapMoveCamera(Vec3 place) {
    offset_ = Limited(place + Object().Forward() * distance_);
}

// Also a glide without any time takes a frame: a script waits for the event at its end.
void CameraMove::GlideTo(Vec3 target, float seconds) {
    constexpr float at_once = 0.001f;
    scripted_ = {target, std::max(seconds, at_once)};
}

void CameraMove::MoveForTutorial(const std::vector<float>& place, float seconds) {
    const std::optional<Vec3> read = ReadPlace(place);
    if (!read) return;
    const Vec3 target = BattleField::Instance().ToWorld(*read);
    is_for_tutorial_ = true;
    GlideTo({target.x, offset_.y, target.z}, seconds);
}

void CameraMove::Rotate(const std::vector<float>& place, const std::vector<float>& degrees, float seconds) {
    if (const auto read = ReadPlace(place)) GlideTo(BattleField::Instance().ToWorld(*read), seconds);
    view_.degrees = ReadPlace(degrees).value_or(view_.degrees);
    Object().SetRotation(Quaternion::FromEuler(view_.degrees));
}

void CameraMove::MoveForStory(float x, float y, float z, float seconds) {
    const Vec3 target = BattleField::Instance().ToWorld(Vec3(x, y, z));
    is_for_tutorial_ = false;
    GlideTo({target.x, offset_.y, target.z}, seconds);
    // When the player skips the story, the eye is there at once.
    if (StoryDialogueManager::Instance().isQuickRun()) GlideForScript(scripted_.left);
}

void CameraMove::GlideToCrystal(float x, float z, bool can_move) {
    can_move_ = can_move;
    crystal_ = {BattleField::Instance().ToWorld(Vec3(x, 0, z)) + view_.hero + Vec3(0, 1, 0), crystal_seconds};
}

void CameraMove::GlideToRaidCrystal(Vec3 place) {
    can_move_ = false;
    crystal_ = {Vec3(place.x, 0, place.z) + view_.hero, crystal_seconds};
}

void CameraMove::GlideToDragon(bool can_move, Vec3 place) {
    can_move_ = can_move;
    crystal_.left = 0;
    if (can_move) return GoTo(place);
    crystal_ = {Vec3(place.x, 0, place.z) + view_.hero, crystal_seconds};
}

// ---- in each frame

void CameraMove::OnStep() {
    Component::OnStep();
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (opening_.left > 0) {
        opening_.Step(seconds, offset_);
        if (opening_.left <= 0) EVENT_DEFINE::CAMERA_INIT_FINISH.Raise();
    } else if (scripted_.left > 0) {
        GlideForScript(seconds);
    } else if (crystal_.left > 0) {
        crystal_.Step(seconds, offset_);
    } else if (can_move_ && !StepToHero(seconds)) {
        Pull();
    }
    StepEye(seconds);
}

void CameraMove::GlideForScript(float seconds) {
    scripted_.Step(seconds, offset_);
    if (scripted_.left > 0) return;
    if (is_for_tutorial_) {
        EVENT_DEFINE::TUTORIAL_CAMERA_MOVE_FINISH.Raise();
    } else {
        EVENT_DEFINE::STORYDIALOGUE_CAMERA_MOVE_FINISH.Raise();
    }
}

Vec3 CameraMove::Limited(Vec3 offset) const {
    return {std::clamp(offset.x, view_.least.x, std::max(view_.least.x, view_.most.x)), offset.y,
            std::clamp(offset.z, view_.least.z, std::max(view_.least.z, view_.most.z))};
}

}  // namespace game
