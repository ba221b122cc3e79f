#include "ui/guild/war/field/guild_war_scene_city_item.h"

#include <cmath>

#include "app/stores/server.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/scene/runtime.h"
#include "ui/guild/war/field/guild_zone_color.h"

namespace game {

using engine::DrawQueue;
using engine::Hex;
using engine::Matrix;
using engine::Vec3;

const WarCityShape& GuildWarSceneCityItem::ShapeOf(int32_t type, bool is_ruined) {
    const auto found = shapes_.find({type, is_ruined});
    if (found != shapes_.end()) return found->second;
    return shapes_[{type, is_ruined}] = WarCityShape::Of(type, is_ruined);
}

void GuildWarSceneCityItem::Draw(const StageFrame& frame, Vec3 place, const GuildWarfareGroupCityInfo& city) {
    const int32_t type =
        FieldOf(GuildConfigManager::Instance().GetCityVO(city.city_id), &GuildWarCityVO::city_type);
    const bool is_protected = city.protection_time >= Server::Now();
    const WarCityShape& shape = ShapeOf(type, is_protected);
    if (!frame.Sees(place, shape.radius + shape.height)) return;
    const Matrix placement = Matrix::Placement(place, {}, {1, 1, 1});
    const DrawQueue::Instance walls = DrawQueue::InstanceOf(solid_, placement);
    frame.world.DrawStill(*shape.walls, solid_, {&walls, 1});
    color_.Set(engine::PropertyIdOf("_Color"), GetGuildZoneColor(city.guild_id));
    const DrawQueue::Instance roofs = DrawQueue::InstanceOf(solid_, placement, color_);
    frame.world.DrawStill(*shape.roofs, solid_, {&roofs, 1});

    const bool is_main = type == static_cast<int32_t>(GuildWarCityType::main);
    if (is_main || city.battle_flag) ShowFire(frame, place, shape, city.battle_flag);
    if (is_protected) ShowShield(frame, place, shape);
}

// A main city always has two fires; in a city where somebody fights there are fires all around.
void GuildWarSceneCityItem::ShowFire(const StageFrame& frame, Vec3 place, const WarCityShape& shape,
                                     bool is_fought_for) {
    const auto seconds = static_cast<float>(std::fmod(engine::Runtime::Current().Clock().total, 3600));
    const int fires = is_fought_for ? 7 : 2;
    for (int fire = 0; fire < fires; ++fire) {
        const auto number = static_cast<float>(fire);
        const float angle = is_fought_for ? number * 2.4f : 3.14159265f + (number - 0.5f) * 0.7f;
        const float away = shape.radius * (is_fought_for ? 0.35f + 0.09f * number : 1.05f);
        const Vec3 foot = place + Vec3(std::sin(angle) * away, 0.7f, std::cos(angle) * away);
        const float size = is_fought_for ? 1.5f : 0.9f;
        for (int flame = 0; flame < 4; ++flame) {
            const float life =
                std::fmod(seconds * 0.9f + number * 0.37f + static_cast<float>(flame) / 4, 1.0f);
            const engine::Color color = {1, engine::Lerp(0.7f, 0.1f, life), 0.06f, 1 - life * life};
            const Vec3 drift = {0.2f * std::sin(number + life * 5), life * size * 1.5f, 0};
            const float width = size * (1.1f - 0.6f * life);
            frame.world.DrawSprite(foot + drift, {width, width * 1.3f}, {.color = color, .glow = 0.35f});
        }
        if (!is_fought_for) continue;
        // A flash of meeting blades now and then.
        const float clash = std::fmod(seconds * 1.7f + number * 0.61f, 1.0f);
        if (clash < 0.12f) {
            const float flash = 2.2f * (1 - clash / 0.12f);
            frame.world.DrawSprite(foot + Vec3(0.9f, 1, -0.5f), {flash, flash},
                                   {.color = Hex(0xfff6d8), .glow = 0.9f});
        }
        const float life = std::fmod(seconds * 0.25f + number * 0.23f, 1.0f);
        const float width = 1.4f + 2.4f * life;
        frame.world.DrawSprite(foot + Vec3(life * 0.8f, 1.6f + life * 4.5f, 0), {width, width},
                               {.color = Hex(0x2a2624, 0.55f * (1 - life))});
    }
}

// A bubble before the gate, which always faces the camera.
void GuildWarSceneCityItem::ShowShield(const StageFrame& frame, Vec3 place, const WarCityShape& shape) {
    const float size = (shape.radius + 1) * 2;
    color_.Set(engine::PropertyIdOf("_Color"), Hex(0x7fd0ff, 0.9f));
    color_.Set(engine::PropertyIdOf("_FlowColor"), Hex(0xe8f8ff, 0.9f));
    const engine::Quaternion facing = engine::Quaternion::Look(frame.forward);
    const Vec3 foot = place + Vec3(0, 0.2f, -0.95f * shape.radius);
    const Vec3 middle = foot + facing * Vec3(0, size / 2, 0);
    frame.world.Draw(*square_, shield_, Matrix::Placement(middle, facing, {size, size, 1}), color_);
}

}  // namespace game
