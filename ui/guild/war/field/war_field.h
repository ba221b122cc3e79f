#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/render/paint_list.h"
#include "engine/scene/component.h"
#include "ui/battle/field/landscape.h"
#include "ui/battle/stage_texts.h"
#include "ui/guild/war/field/guild_war_camera.h"
#include "ui/guild/war/field/guild_war_path_manager.h"
#include "ui/guild/war/field/guild_war_scene_city_item.h"

namespace game {

// The guild war in the world: its land and cities, the teams that travel, and the arrows on their ways. It's
// drawn in each frame from what GuildWarDBManager knows, and keeps no copy of that.
class WarField final : public engine::Component {
  public:
    WarField();

    void OnCreate() override;
    void OnStep() override;
    void OnLateStep() override;

    // Whether the ways and cities are loaded.
    bool IsThere() const { return land_ != nullptr; }
    GuildWarCamera& Eye() const { return *eye_; }

    // Where a city stands, and where its top is; nothing when there is no such city.
    std::optional<engine::Vec3> FootOf(int32_t city_id) const;
    std::optional<engine::Vec3> TopOf(int32_t city_id);
    std::optional<engine::Vec3> GateOf(int32_t city_id);
    // Where one of the player's teams is; nothing while it doesn't travel.
    std::optional<WarWays::Spot> SpotOf(int32_t team_index) const;

  private:
    struct Owner {
        int32_t guild_id, session_id, team_index;
    };

    void Load();
    const WarCityShape& ShapeOf(int32_t city_id);
    std::optional<WarWays::Spot> SpotOf(const S2C_ReadySquadInfo& team,
                                        const RouteProgressInfo& progress) const;
    void DrawTeams(const StageFrame& frame);
    void ShowRolePoint(const Owner& owner, const S2C_ReadySquadInfo& team);
    int FigureOf(int32_t hero);

    engine::Ref<GuildWarCamera> eye_;
    WarWays ways_;
    std::unique_ptr<Landscape> land_;
    GuildWarSceneCityItem cities_;
    GuildWarPathManager pathManager{ways_};
    std::map<int32_t, int> figures_;  // by hero

    const std::unique_ptr<engine::Mesh> arrow_, flag_;
    engine::Material solid_{"Faceted"};
    std::vector<engine::DrawQueue::Instance> arrows_, flags_;  // of this frame
    engine::PaintList above_;                                  // nobody writes there, but frames have one
    StageTexts texts_;
};

}  // namespace game
