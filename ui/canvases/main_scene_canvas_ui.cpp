#include "ui/canvases/main_scene_canvas_ui.h"

#include <vector>

#include "app/assets/load_ui.h"
#include "engine/templates/view_template.h"
#include "ui/main/hero_preview_manager.h"
#include "ui/start/user_login_ui.h"

namespace game {

// Later ones lie in front.
FIELDS(MainSceneCanvasUI, mainUI, userInformationUIRoot, setUserInfoUIRoot, userLoginUIRoot, logoStateUI,
       confirmUI, common_tips_ui, payPopPCUI, payPopAndroidUI, cloneParentUI, quitPopUI, captchaUI, error_ui,
       reconnectUI, uiLoading, tipUI);

// ---- screens that are loaded when somebody first opens them

namespace {

template <class Screen, class... Args>
struct OnDemandScreen {
    const char* address;
    Widget<SceneObject> MainSceneCanvasUI::*root;
    Widget<Screen> MainSceneCanvasUI::*held;
    void (Screen::*open)(Args...);

    void Open(MainSceneCanvasUI& canvas, Args... args) const {
        const auto opened = [row = *this, &canvas, args...](Screen& screen) {
            canvas.*row.held = engine::Ref<Screen>(screen);
            (screen.*row.open)(args...);
        };
        LoadUI<Screen>(canvas.*root, address, canvas.*held, opened);
    }
};

using Hall = MainSceneCanvasUI;
constexpr OnDemandScreen<UserInformationUI> user_information = {
    "mainui/user_information", &Hall::userInformationUIRoot, &Hall::userInformationUI,
    &UserInformationUI::Open};
constexpr OnDemandScreen<UserLoginUI> start_for_minors = {"mainui/game_logo", &Hall::userLoginUIRoot,
                                                          &Hall::userLoginUI, &UserLoginUI::OpenAntiLogin};

}  // namespace

void MainSceneCanvasUI::OpenUserInformationUI() {
    user_information.Open(*this);
}

void MainSceneCanvasUI::OpenAntiLogin() {
    const bool is_there = userLoginUI && userLoginUI->Visible();
    const bool is_loading = uiLoading->Visible();
    if (!is_there && !is_loading) start_for_minors.Open(*this);
}

void DefineHallScreens() {
    engine::DefineView<UserInformationUI>(user_information.address);
}

// ---- the hall

void MainSceneCanvasUI::InitUI() {
    for (const SceneObject* place : Object().Children()) {
        // Those that are no screens themselves are the roots of others.
        if (place->Get<engine::View>()) continue;
        for (SceneObject* screen : std::vector(place->Children().begin(), place->Children().end())) {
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
