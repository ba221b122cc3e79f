#include "app/scenes/scene_contents.h"

#include "app/game.h"
#include "engine/scene/runtime.h"
#include "engine/templates/flat_figure.h"
#include "ui/base/ui_effect.h"
#include "ui/canvases/scene_canvases.h"
#include "ui/main/hero_preview_manager.h"

namespace game {

namespace {

using engine::Runtime;
using engine::SceneObject;

void BuildLogo(engine::Scene&) {
    BuildCanvases("logo");
    // It stays when this scene goes.
    SceneObject& game = SceneObject::Make("Game");
    game.Add<Game>();
    game.Add<UIEffect>();
}

}  // namespace

void DefineScenes() {
    Runtime& runtime = Runtime::Current();
    runtime.DefineScene("logo", BuildLogo);
    for (const char* scene : {"main", "battle_clean", "login"}) {
        runtime.DefineScene(scene, [scene](engine::Scene&) { BuildCanvases(scene); });
    }
    DefineScreensOfCanvases();
    engine::FlatFigure::DefineBelow("spine_heros/");
    DefineHallPets();
}

}  // namespace game
