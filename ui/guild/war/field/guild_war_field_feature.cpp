#include "app/feature.h"
#include "app/stores/store_row.h"
#include "engine/scene/scene.h"
#include "engine/templates/view_template.h"
#include "engine/ui/canvas.h"
#include "ui/guild/war/field/guild_war_camera.h"
#include "ui/guild/war/field/guild_war_scene_canvas_ui.h"

namespace game {

namespace {

// Other canvases have a sky, which would cover the world.
void BuildGuildWarScene(engine::Scene&) {
    SceneObject& canvas = SceneObject::Make("GuildWarSceneCanvasUI");
    canvas.Add<engine::Canvas>();
    engine::MakeView<GuildWarSceneCanvasUI>(canvas);
}

constexpr SceneRow scenes[] = {{GuildWarSceneCanvasUI::scene, BuildGuildWarScene}};
constexpr StoreRow stores[] = {StoreOf<GuildWarCamera::CameraPos>()};

}  // namespace

namespace features {
extern const Feature guild_war_field{.scenes = scenes, .stores = stores};
}

}  // namespace game
