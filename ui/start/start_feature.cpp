#include "app/feature.h"
#include "app/states/game_state_logo.h"
#include "app/stores/player/game_notice_manager.h"
#include "ui/canvases/login_scene_canvas_ui.h"
#include "ui/canvases/logo_scene_canvas_ui.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/start/anti_indulge_ui.h"
#include "ui/start/battle_place.h"
#include "ui/start/download_apk_ui.h"
#include "ui/start/loading_screens.h"
#include "ui/start/set_user_info_ui.h"
#include "ui/start/user_login_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<UserLoginUI>("mainui/game_logo", "userLoginUIRoot"),
    HallScreen<SetUserInfoUI>("mainui/log_in", "setUserInfoUIRoot"),
};
constexpr CanvasRow canvases[] = {
    SceneCanvas<LogoSceneCanvasUI>("logo"),
    SceneCanvas<LoginSceneCanvasUI>("login"),
    SceneCanvas<BattleCleanSceneCanvasUI>("battle_clean", 2),
};
constexpr StateRow states[] = {
    GameState<GameStateLogo>("GAME_STATE_LOGO"),
    GameState<GameStateTransition>("GAME_STATE_TRANSITION"),
    GameState<GameStateLogin>("GAME_STATE_LOGIN"),
};
void ShowLoading(LogoStateUI& screen) {
    screen.SetPlace(
        {.level = "雾岭关", .mode = "守护远征", .note = "守住关门，撑过 30 波", .landscape = "backdrop/gve"});
    screen.SetLoadData(2, {});
    screen.SetProgress(0.68f);
}
// For --screen: the address is one where nobody answers, so the download fails.
void ShowNewClient(DownloadApkUI& screen) {
    GameNoticeManager& notices = GameNoticeManager::Instance();
    notices.all_note_menu_list = {{.title = "新的石环", .id = 1, .resource_load_display = true}};
    notices.AddNotice({.id = 1, .content = "雾岭的石环又亮了起来，敌人正沿着旧路赶来。"});
    screen.Open("http://127.0.0.1:1/client.deb", {}, {});
}
constexpr TrialRow trials[] = {
    Trial<LogoStateUI, ShowLoading>("test/loading"),
    Trial<DownloadApkUI, ShowNewClient>("test/new_client"),
};
// Leads minors whose time is over back to the start screen.
void CheckPlayTime() {
    if (MainSceneCanvasUI::Instance() && AntiIndulgeUI::MustRest()) UserLoginUI::LeadBackFromHall();
}
constexpr void (*steps[])() = {CheckPlayTime};
constexpr Way ways[] = {
    // ---- an account, made by itself
    {"toggle_agreement"},
    {"btn_enter_game"},
    {"btn_auto_register"},
    {"btn_register"},
    // ---- into the game
    {.widget = "start_game_button", .in = "GAME_STATE_LOGO"},
    {"field", "晨星"},
    {"ok_button"},
    {.widget = "btn_close", .in = "GAME_STATE_LOGO"},  // news lie in front
};

}  // namespace

namespace features {
extern const Feature start{.screens = screens,
                           .canvases = canvases,
                           .states = states,
                           .trials = trials,
                           .ways = ways,
                           .steps = steps};
}

}  // namespace game
