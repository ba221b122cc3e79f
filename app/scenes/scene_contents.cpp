#include "app/scenes/scene_contents.h"

#include "app/feature.h"
#include "app/game.h"
#include "engine/scene/runtime.h"
#include "engine/templates/flat_figure.h"
#include "ui/base/ui_effect.h"
#include "ui/canvases/scene_canvases.h"
#include "ui/main/hero_preview_manager.h"
#include "ui/players/ornament_art.h"

namespace game {

namespace {

using engine::Runtime;
using engine::SceneObject;

void BuildLogo(engine::Scene&) {
    BuildCanvases("logo");
    // The game stays when this scene goes.
    SceneObject& game = SceneObject::Make("Game");
    game.Add<Game>();
    game.Add<UIEffect>();
}

}  // namespace

void DefineScenes() {
    Runtime& runtime = Runtime::Current();
    for (const Feature* feature : Features()) {
        for (const CanvasRow& row : feature->canvases) {
            runtime.DefineScene(std::string(row.scene), [&row](engine::Scene&) { BuildCanvases(row.scene); });
        }
        for (const SceneRow& row : feature->scenes) runtime.DefineScene(std::string(row.name), row.build);
    }
    runtime.DefineScene("logo", BuildLogo);
    DefineScreensOfCanvases();
    engine::FlatFigure::DefineBelow("spine_heros/");
    DefineHallPets();
    DefineMovingOrnaments();
}

}  // namespace game
