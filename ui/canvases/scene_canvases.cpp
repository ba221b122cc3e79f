#include "ui/canvases/scene_canvases.h"

#include <string>
#include <vector>

#include "app/feature.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/view_template.h"
#include "engine/ui/canvas.h"
#include "ui/battle/field/field_colors.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

namespace {

void DefineScreens(std::string_view scene, const std::vector<engine::Field>& fields) {
    for (const engine::Field& field : fields) {
        if (field.Class().is_view) {
            engine::DefineView(engine::Concat(scene, '/', field.Name()), field.Class());
        }
        DefineScreens(scene, field.Inside());
    }
}

void DefineScreensOf(const CanvasRow& row) {
    // Only a screen that exists can list its fields, so one is made for it.
    SceneObject& object = SceneObject::Make(row.view().name);
    object.SetActive(false);
    engine::FieldList fields;
    static_cast<engine::View*>(row.view().add(object))->ListFields(fields);
    DefineScreens(row.scene, fields.All());
    object.DestroyNow();
}

// Each canvas is a topmost object, so that the path of a button below it is the same in every scene.
void BuildCanvasesOf(std::string_view scene) {
    for (const Feature* feature : Features()) {
        for (const CanvasRow& row : feature->canvases) {
            if (row.scene != scene) continue;
            SceneObject& canvas = SceneObject::Make(row.view().name);
            canvas.Add<engine::Canvas>(row.order);
            engine::MakeView(canvas, row.view());
            if (canvas.Get<MainSceneCanvasUI>()) HallScreens::MakeRoots(canvas);
        }
    }
}

}  // namespace

void BuildCanvases(std::string_view scene) {
    SceneObject& sky = SceneObject::Make("sky");
    sky.Add<engine::Canvas>(-2);
    engine::AddWidget<engine::Backdrop>(sky, "sky", engine::AreaLayout::Fill(), engine::Backdrop::Style::Sky);
    BuildCanvasesOf(scene);
}

void DefineBattleScene(const std::string& name) {
    // A level "land/snow" always lies in snow. Others have the season of a map's skin, if any.
    const FieldColors& season = FieldColors::Of(name.substr(name.find('/') + 1));
    engine::Runtime::Current().DefineScene(name, [&season](engine::Scene&) {
        BuildCanvasesOf("battle");
        if (&season != &FieldColors::Meadow()) MakeSeason(season);
    });
}

void DefineScreensOfCanvases() {
    for (const Feature* feature : Features()) {
        for (const CanvasRow& row : feature->canvases) DefineScreensOf(row);
    }
    HallScreens::Define();
}

}  // namespace game
