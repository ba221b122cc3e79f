#include "ui/canvases/hall_screens.h"

#include "app/feature.h"
#include "engine/core/text.h"
#include "engine/templates/view_template.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

void HallScreens::Define() {
    for (const Feature* feature : Features()) {
        for (const HallScreenRow& row : feature->screens)
            engine::DefineView(std::string(row.address), row.view());
        for (const TrialRow& row : feature->trials) engine::DefineView(std::string(row.address), row.view());
    }
}

void HallScreens::MakeRoots(engine::SceneObject& canvas) {
    for (const Feature* feature : Features()) {
        for (const HallScreenRow& row : feature->screens) {
            engine::SceneObject& root = engine::SceneObject::Make(std::string(row.root), canvas);
            root.Add<engine::Area>(engine::AreaLayout::Fill());
            root.SetSiblingIndex(1);  // before the hall itself
        }
    }
}

HallScreens::Place HallScreens::PlaceOf(const std::type_info& screen) {
    for (const Feature* feature : Features()) {
        for (const HallScreenRow& row : feature->screens) {
            if (*row.view().type != screen) continue;
            const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
            return {hall ? hall->MainSceneFind(row.root) : nullptr, std::string(row.address)};
        }
    }
    engine::Throw(engine::ErrorKind::Argument,
                  engine::Concat("no family of screens has a row for ", engine::ShortTypeName(screen)));
}

}  // namespace game
