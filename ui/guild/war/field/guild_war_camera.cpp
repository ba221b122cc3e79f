#include "ui/guild/war/field/guild_war_camera.h"

#include <algorithm>

#include "app/stores/store.h"
#include "engine/render/world/camera.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "ui/battle/field/camera_events.h"

namespace game {

using engine::Vec3;

namespace {

constexpr float pitch = 50, height = 54;
constexpr float opening_distance = 45, opening_seconds = 1.2f;

}  // namespace

void GuildWarCamera::OnCreate() {
    PulledCamera::OnCreate();
    Object().SetTag("MainCamera");
    Object().SetRotation(engine::Quaternion::FromEuler({pitch, 0, 0}));
    engine::Camera& camera = Object().GetOrAdd<engine::Camera>();
    camera.field_of_view = 34;
    camera.narrowest = 16.0f / 9;
    camera.near = 1;
    camera.far = 400;
    camera.background = engine::Hex(0x3f7543);  // the woods go on behind the end of the land
    offset_ = OffsetTo({});
    Object().SetPosition(offset_);
    Listen(EVENT_DEFINE::FORCE_MOVE_CAMERA, engine::Bind<&GuildWarCamera::ForceSet>(this));
    Listen(EVENT_DEFINE::FORCE_SET_CAMERA, engine::Bind<&GuildWarCamera::ForceSet>(this));
}

void GuildWarCamera::OnHide() {
    SaveCurCameraPos();
    PulledCamera::OnHide();
}

void GuildWarCamera::SaveCurCameraPos() const {
    if (main_city_id_ >= 0) Store<CameraPos>() = {main_city_id_, offset_ - OffsetTo({})};
}

void GuildWarCamera::ComeTo(int32_t main_city_id, Vec3 place) {
    if (main_city_id_ == main_city_id) return;
    main_city_id_ = main_city_id;
    const CameraPos& before = Store<CameraPos>();
    const bool was_here = before.main_city_id == main_city_id;
    ForceSet(was_here ? before.place : place);
    if (was_here) return;
    distance_ = opening_distance;
    scaling_left_ = 0;
    ScaleIn(opening_seconds, 0);
}

void GuildWarCamera::OnStep() {
    PulledCamera::OnStep();
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (!StepToHero(seconds)) Pull();
    StepEye(seconds);
}

Vec3 GuildWarCamera::OffsetTo(Vec3 place) const {
    const Vec3 forward = Object().Forward();
    return Vec3(place.x, 0, place.z) + forward * (height / forward.y);
}

Vec3 GuildWarCamera::Limited(Vec3 offset) const {
    const Vec3 eye = OffsetTo({});
    return {std::clamp(offset.x, least_.x, std::max(least_.x, most_.x)), offset.y,
            std::clamp(offset.z, least_.z + eye.z, std::max(least_.z, most_.z) + eye.z)};
}

Vec3 GuildWarCamera::PulledBy(const engine::Camera& camera, engine::Vec2 from, engine::Vec2 to) const {
    const auto ground = [&](engine::Vec2 pixel) {
        const engine::Ray ray = camera.RayThrough(pixel);
        return ray.At(-ray.origin.y / ray.direction.y);
    };
    return ground(from) - ground(to);
}

}  // namespace game
