#include "app/assets/load_ui.h"

#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

void LoadingVeil::Show() const {
    if (auto* canvas = MainSceneCanvasUI::Instance()) canvas->ShowLoading(delay, is_clear);
}

void LoadingVeil::Hide() {
    if (auto* canvas = MainSceneCanvasUI::Instance()) canvas->HideLoading();
}

void PutUnderRoot(engine::SceneObject& screen, engine::SceneObject& root) {
    constexpr std::string_view mark = "(Clone)";  // of every copy
    screen.SetParent(&root);
    screen.SetLocalPosition({});
    screen.SetLocalScale({1, 1, 1});
    std::string name = screen.Name();
    for (size_t at; (at = name.find(mark)) != std::string::npos;) name.erase(at, mark.size());
    screen.SetName(name);
}

}  // namespace game
