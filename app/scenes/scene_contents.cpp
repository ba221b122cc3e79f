#include "app/scenes/scene_contents.h"

#include <string>

#include "app/game.h"
#include "engine/scene/runtime.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/flat_figure.h"
#include "engine/templates/view_template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/widget.h"
#include "ui/canvases/login_scene_canvas_ui.h"
#include "ui/canvases/logo_scene_canvas_ui.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/hero_preview_manager.h"

namespace game {

namespace {

using engine::Runtime;
using engine::SceneObject;

// A canvas is a topmost object, so that the path of a button is the same in every scene.
template <class View>
void AddCanvas(const std::string& name, int order = 0) {
    SceneObject& canvas = SceneObject::Make(name);
    canvas.Add<engine::Canvas>(order);
    engine::MakeView<View>(canvas);
}

void AddSky() {
    SceneObject& sky = SceneObject::Make("sky");
    sky.Add<engine::Canvas>(-2);
    engine::AddWidget<engine::Backdrop>(sky, "sky", engine::AreaLayout::Fill(), engine::Backdrop::Style::Sky);
}

void BuildLogo(engine::Scene&) {
    AddSky();
    AddCanvas<LogoSceneCanvasUI>("LogoSceneCanvasUI");
    // It stays when this scene goes.
    SceneObject::Make("Game").Add<Game>();
}

void BuildMain(engine::Scene&) {
    AddSky();
    AddCanvas<HeroPreviewManager>("HeroPreviewManager", -1);
    AddCanvas<MainSceneCanvasUI>("MainSceneCanvasUI");
}

void BuildBattleClean(engine::Scene&) {
    AddSky();
    AddCanvas<BattleCleanSceneCanvasUI>("BattleCleanSceneCanvasUI");
}

void BuildLogin(engine::Scene&) {
    AddSky();
    AddCanvas<LoginSceneCanvasUI>("LoginSceneCanvasUI");
}

}  // namespace

void DefineScenes() {
    Runtime& runtime = Runtime::Current();
    runtime.DefineScene("logo", BuildLogo);
    runtime.DefineScene("main", BuildMain);
    runtime.DefineScene("battle_clean", BuildBattleClean);
    runtime.DefineScene("login", BuildLogin);
    engine::FlatFigure::DefineBelow("spine_heros/");
    DefineHallPets();
}

}  // namespace game
