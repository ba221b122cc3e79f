#pragma once

#include <cstdint>

#include "app/stores/people/guild_war_db_manager.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/guild/war/field/guild_war_scene_path_attach_icon.h"

namespace game {

// The labels of a city on the map. Below it: its name in the colour of its guild, with the emblem. Above it:
// which of the player's teams rest there, whether it's fought for, and whether it's protected.
class GuildWarSceneCityAttach : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    void SetData(const GuildWarfareGroupCityInfo& city);
    int32_t CityId() const { return curCityInfo.city_id; }

    Widget<SceneObject> top_gob, bottom_gob;  // the map puts them to their places
    Widget<SceneObject> repair, fighting;
    engine::Template<GuildWarScenePathAttachIcon> team_template;
    Widget<Picture> own_image;  // around the names of those that the player's guild has
    Widget<Picture> zone_image;
    Widget<SceneObject> emblem_gob;
    Widget<Picture> guild_icon;
    Widget<Text> cityName;

  private:
    void SetTeamIcon();
    void RefreshCityProtectState();

    GuildWarfareGroupCityInfo curCityInfo;
    RowPool<GuildWarScenePathAttachIcon> teams_;
};

}  // namespace game
