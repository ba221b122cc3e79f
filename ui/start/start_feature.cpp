#include "app/feature.h"
#include "app/states/game_state_logo.h"
#include "ui/canvases/login_scene_canvas_ui.h"
#include "ui/canvases/logo_scene_canvas_ui.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/start/anti_indulge_ui.h"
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
extern const Feature start{
    .screens = screens, .canvases = canvases, .states = states, .ways = ways, .steps = steps};
}

}  // namespace game
