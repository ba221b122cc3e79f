#include "app/assets/load_ui.h"

#include "app/scenes/scene_dialogs.h"
#include "engine/core/log.h"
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

void TellScreenMissing(const std::string& url, const engine::Callback<void()>& then) {
    engine::LogError("no such screen at ", url);
    LoadingVeil::Hide();
    SceneDialogs::ShowError("界面加载失败，请重试", then);
}

}  // namespace game
