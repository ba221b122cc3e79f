#include "app/feature.h"
#include "app/stores/people/guild_war_db_manager.h"
#include "app/stores/store_row.h"
#include "engine/scene/scene.h"
#include "engine/templates/view_template.h"
#include "engine/ui/canvas.h"
#include "ui/guild/war/field/guild_war_camera.h"
#include "ui/guild/war/field/guild_war_scene_canvas_ui.h"
#include "ui/guild/war/field/sample_war.h"

namespace game {

namespace {

// Other canvases have a sky, which would cover the world.
void BuildGuildWarScene(engine::Scene&) {
    SceneObject& canvas = SceneObject::Make("GuildWarSceneCanvasUI");
    canvas.Add<engine::Canvas>();
    engine::MakeView<GuildWarSceneCanvasUI>(canvas);
}

// For --screen: a war in which the player's guild doesn't take part.
void ShowWatchedWar(GuildWarSceneCanvasUI& canvas) {
    ShowSampleWar(canvas);
    GuildWarDBManager& war = GuildWarDBManager::Instance();
    S2C_GuildWarfarePrepareInfo map = war.warMapData;
    map.qualification_flag = false;
    const auto teams = war.teamRouteAllDict;
    war.UpdateMapData(map);
    war.teamRouteAllDict = teams;
}

constexpr TrialRow trials[] = {Trial<GuildWarSceneCanvasUI, ShowSampleWar>("test/guild_war"),
                               Trial<GuildWarSceneCanvasUI, ShowWatchedWar>("test/watched_guild_war")};
constexpr SceneRow scenes[] = {{GuildWarSceneCanvasUI::scene, BuildGuildWarScene}};
constexpr StoreRow stores[] = {StoreOf<GuildWarCamera::CameraPos>()};

}  // namespace

namespace features {
extern const Feature guild_war_field{.trials = trials, .scenes = scenes, .stores = stores};
}

}  // namespace game
