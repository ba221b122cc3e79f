// For --screen: the map of a guild war.
#include "app/feature.h"
#include "app/stores/people/guild_war_db_manager.h"
#include "ui/guild/war/field/guild_war_scene_canvas_ui.h"
#include "ui/guild/war/field/sample_war.h"

namespace game {

namespace {

// A war in which the player's guild doesn't take part.
void ShowWatchedWar(GuildWarSceneCanvasUI& canvas) {
    ShowSampleWar(canvas);
    GuildWarDBManager& war = GuildWarDBManager::Instance();
    S2C_GuildWarfarePrepareInfo map = war.warMapData;
    map.qualification_flag = false;
    const auto teams = war.teamRouteAllDict;
    war.UpdateMapData(map);
    war.teamRouteAllDict = teams;
}

constexpr TrialRow trials[] = {
    Trial<GuildWarSceneCanvasUI, ShowSampleWar>("test/guild_war"),
    Trial<GuildWarSceneCanvasUI, ShowWatchedWar>("test/watched_guild_war"),
};

}  // namespace

namespace features {
extern const Feature guild_war_field_trials{.trials = trials};
}

}  // namespace game
