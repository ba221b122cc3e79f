#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <utility>

#include "app/stores/people/guild_war_db_manager.h"
#include "engine/render/world/draw_queue.h"
#include "ui/battle/stage_part.h"
#include "ui/guild/war/field/war_city_shapes.h"

namespace game {

// The cities on the map. While a city is protected after a defeat, it's a ruin below a shield; where somebody
// fights there are fires.
class GuildWarSceneCityItem {
  public:
    const WarCityShape& ShapeOf(int32_t type, bool is_ruined);
    void Draw(const StageFrame& frame, engine::Vec3 place, const GuildWarfareGroupCityInfo& city);

  private:
    void ShowFire(const StageFrame& frame, engine::Vec3 place, const WarCityShape& shape, bool is_fought_for);
    void ShowShield(const StageFrame& frame, engine::Vec3 place, const WarCityShape& shape);

    std::map<std::pair<int32_t, bool>, WarCityShape> shapes_;
    engine::Material solid_{"Faceted"};
    engine::Material shield_{"Marker"};
    const std::unique_ptr<engine::Mesh> square_ = engine::MeshBuilder().Square().Build();
    engine::PropertySet color_;
};

}  // namespace game
