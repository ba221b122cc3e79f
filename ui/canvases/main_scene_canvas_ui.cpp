#include "ui/canvases/main_scene_canvas_ui.h"

#include "engine/templates/fields.h"
#include "ui/main/hero_preview_manager.h"

namespace game {

// Later ones lie in front.
FIELDS(MainSceneCanvasUI, mainUI, setUserInfoUIRoot, userLoginUIRoot, logoStateUI, confirmUI, common_tips_ui,
       payPopPCUI, payPopAndroidUI, quitPopUI, captchaUI, error_ui, reconnectUI, uiLoading, tipUI);

void MainSceneCanvasUI::InitUI() {
    for (const Widget<SceneObject>& root : {setUserInfoUIRoot, userLoginUIRoot}) {
        if (!root) continue;
        for (SceneObject* screen : std::vector(root->Children().begin(), root->Children().end())) {
            screen->SetActive(false);
        }
    }
    mainUI->Close();
    reconnectUI.SetActive(false);
    logoStateUI.SetActive(false);
    error_ui.SetActive(false);
    payPopAndroidUI.SetActive(false);
    captchaUI.SetActive(false);
    common_tips_ui.SetActive(false);
    uiLoading.SetActive(false);
    quitPopUI.SetActive(false);
    if (HeroPreviewManager* stage = HeroPreviewManager::Instance()) stage->HidePet();
}

void MainSceneCanvasUI::ShowLoading(float delay, bool clear_background) {
    uiLoading->Open(delay, clear_background);
}

void MainSceneCanvasUI::HideLoading() {
    uiLoading->Close();
}

}  // namespace game
