#include "ui/canvases/scene_canvases.h"

#include <string>
#include <vector>

#include "engine/core/text.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/view_template.h"
#include "engine/ui/canvas.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/canvases/login_scene_canvas_ui.h"
#include "ui/canvases/logo_scene_canvas_ui.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/hero_preview_manager.h"

namespace game {

namespace {

struct CanvasRow {
    std::string_view scene;
    const engine::WidgetClass& view;
    int order = 0;  // those with a higher one lie in front
};

const std::vector<CanvasRow>& CanvasRows() {
    static const auto& rows = *new std::vector<CanvasRow>{
        {"logo", engine::WidgetClass::Of<LogoSceneCanvasUI>()},
        {"login", engine::WidgetClass::Of<LoginSceneCanvasUI>()},
        {"main", engine::WidgetClass::Of<HeroPreviewManager>(), -1},
        {"main", engine::WidgetClass::Of<MainSceneCanvasUI>()},
        {"battle_clean", engine::WidgetClass::Of<BattleCleanSceneCanvasUI>()},
    };
    return rows;
}

void DefineScreens(std::string_view scene, const std::vector<engine::Field>& fields) {
    for (const engine::Field& field : fields) {
        if (field.Class().is_view) {
            engine::DefineView(engine::Concat(scene, '/', field.Name()), field.Class());
        }
        DefineScreens(scene, field.Inside());
    }
}

void DefineScreensOf(const CanvasRow& row) {
    // Only a living one can list its fields.
    SceneObject& object = SceneObject::Make(row.view.name);
    object.SetActive(false);
    engine::FieldList fields;
    static_cast<engine::View*>(row.view.add(object))->ListFields(fields);
    DefineScreens(row.scene, fields.All());
    object.DestroyNow();
}

}  // namespace

// A canvas is a topmost object, so that the path of a button below it is the same in every scene.
void BuildCanvases(std::string_view scene) {
    SceneObject& sky = SceneObject::Make("sky");
    sky.Add<engine::Canvas>(-2);
    engine::AddWidget<engine::Backdrop>(sky, "sky", engine::AreaLayout::Fill(), engine::Backdrop::Style::Sky);
    for (const CanvasRow& row : CanvasRows()) {
        if (row.scene != scene) continue;
        SceneObject& canvas = SceneObject::Make(row.view.name);
        canvas.Add<engine::Canvas>(row.order);
        engine::MakeView(canvas, row.view);
    }
}

void DefineScreensOfCanvases() {
    for (const CanvasRow& row : CanvasRows()) DefineScreensOf(row);
    DefineHallScreens();
}

}  // namespace game
