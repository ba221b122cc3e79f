#include "ui/canvases/hall_screens.h"

#include <vector>

#include "app/feature.h"
#include "engine/core/text.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/view_template.h"
#include "engine/ui/canvas.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

namespace {

// Place among the canvas's objects: behind the hall itself in the list, and so in front of it on the screen.
// The dialogs come last.
constexpr int front_of_hall = 1;

const HallScreenRow& RowOf(const std::type_info& screen) {
    for (const Feature* feature : Features()) {
        for (const HallScreenRow& row : feature->screens) {
            if (*row.view().type == screen) return row;
        }
    }
    engine::Throw(engine::ErrorKind::Argument,
                  engine::Concat("no family of screens has a row for ", engine::ShortTypeName(screen)));
}

// On the object that holds a screen, once somebody has asked for that.
struct Opening : engine::Component {
    bool is_awaited = false;
    bool is_window = false;       // hidden when its page is left
    bool outlives_pages = false;  // not even kept away then
};
std::vector<engine::Ref<Opening>>& Openings() {
    static auto& all = *new std::vector<engine::Ref<Opening>>;
    return all;
}

void End(engine::SceneObject& root) {
    if (auto* opening = root.Get<Opening>()) opening->is_awaited = false;
    if (root.ChildCount() > 0) root.Child(0).SetActive(false);
}

engine::SceneObject& MakeRoot(std::string_view name, engine::SceneObject& canvas) {
    engine::SceneObject& root = engine::SceneObject::Make(std::string(name), canvas);
    root.Add<engine::Area>(engine::AreaLayout::Fill());
    return root;
}

// The object that holds a screen: in the hall, or without it on the foremost canvas. Null when there is
// neither.
engine::SceneObject* FindRoot(std::string_view name) {
    if (const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance()) return hall->MainSceneFind(name);
    return engine::Canvas::All().empty() ? nullptr : engine::Canvas::All().back()->Object().Find(name);
}

}  // namespace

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
            MakeRoot(row.root, canvas).SetSiblingIndex(front_of_hall);
        }
    }
}

void HallScreens::MakeRootHere(const std::type_info& screen) {
    const std::string_view name = RowOf(screen).root;
    if (!FindRoot(name) && !engine::Canvas::All().empty())
        MakeRoot(name, engine::Canvas::All().back()->Object());
}

void HallScreens::Await(engine::SceneObject& root, Ends ends) {
    if (!root.Get<Opening>()) {
        std::erase_if(Openings(), [](const engine::Ref<Opening>& one) { return !one; });
        Openings().push_back(root.Add<Opening>());
    }
    Opening& opening = *root.Get<Opening>();
    opening.is_awaited = true;
    opening.is_window = ends == Ends::WithPage;
    opening.outlives_pages = ends == Ends::ByItself;
}

bool HallScreens::IsAwaited(const engine::SceneObject& root) {
    return root.Get<Opening>()->is_awaited;
}

void HallScreens::Close(const std::type_info& screen) {
    if (engine::SceneObject* root = FindRoot(RowOf(screen).root)) End(*root);
}

void HallScreens::LeavePage() {
    for (const engine::Ref<Opening>& opening : std::vector(Openings())) {
        if (!opening || opening->outlives_pages) continue;
        opening->is_awaited = false;
        if (opening->is_window) End(opening->Object());
    }
}

void HallScreens::BringToFront(engine::SceneObject& root) {
    engine::PutInFront(root);
}

HallScreens::Place HallScreens::PlaceOf(const std::type_info& screen) {
    const HallScreenRow& row = RowOf(screen);
    return {FindRoot(row.root), std::string(row.address)};
}

}  // namespace game
