#include "app/chat/chat_data_manager.h"
#include "app/feature.h"
#include "app/game.h"
#include "app/scripts/script_call.h"
#include "app/scripts/script_events.h"
#include "app/states/current_state.h"
#include "app/states/game_state_main.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "net/messages/pvp.h"
#include "ui/canvases/hall_screens.h"
#include "ui/main/gacha_preview_manager.h"
#include "ui/scripts/hosted_screen_ui.h"
#include "ui/scripts/script_states.h"
#include "ui/scripts/script_view.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<HostedScreenUI>("mainui/hosted", "hostedUIRoot"),
    HallScreen<PlainPageUI>("mainui/plain_page", "plainPageUIRoot"),
    HallScreen<GachaPreviewManager>("mainui/gacha_camera_node", "gachaEffectUIRoot"),
};

constexpr HallButtonRow hall_buttons[] = {
    {.name = "season_button",
     .order = 1,
     .state = "GAME_STATE_SEASON",
     .is_open = [] { return Serves("GAME_STATE_SEASON"); }},
    {.name = "gift_button",
     .order = 2,
     .state = "GAME_STATE_ACTIVITY",
     .icon = "open-treasure-chest",
     .text = "HALL_GIFTS",
     .is_open = [] { return Serves("GAME_STATE_ACTIVITY"); }},
};
constexpr StateRow states[] = {
    GameState<GameStateAchieve>("GAME_STATE_ACHIEVE"),
    GameState<GameStateActivity>("GAME_STATE_ACTIVITY"),
    GameState<GameStateActivityModPrepare>("GAME_STATE_ACTIVITY_MOD_PREPARE"),
    GameState<GameStateChat>("GAME_STATE_GVE_CHAT"),
    GameState<GameStatePet>("GAME_STATE_PET"),
    GameState<GameStateRecommendBattle>("GAME_STATE_RECOMMEND_BATTLE"),
    GameState<GameStateSeason>("GAME_STATE_SEASON"),
    GameState<GameStateUpGacha>("GAME_STATE_UPGACHA"),
    GameState<GameStateWPVPPrepare>("GAME_STATE_WPVP_PREPAER"),
};
constexpr Way ways[] = {{"hosted_back_button"}, {.widget = "back_button", .in = "GAME_STATE_MODES"}};

// ---- what they ask for

void WPVPCreatRoom() {
    Server::Send(C2S_MESSAGE_TYPE::WPVP_CREATOR_ROOM);
}
void LeaveWPVPRoom() {
    ChatDataManager::Instance().QuitBattleChannel();
    BattleReadyManager::Instance().room_id = -1;
}
void TellMatch(const S2C_MatchSuccess& match) {
    EVENT_DEFINE::WPVP_MATCH_SUCCESS.Raise(match.match_end_time);
}
constexpr MessageHandler handlers[] = {On<S2C_MESSAGE_TYPE::WPVP_QUIT_ROOM, LeaveWPVPRoom>(),
                                       On<S2C_MESSAGE_TYPE::WPVP_MATCH_SUCCESS, TellMatch>()};
void GoToPvp2v2UI() {
    if (CurrentState::Is("GAME_STATE_MAIN")) {
        GameStateMain::OpenMode(EModType::PVP2V2);
    } else {
        Game::Instance()->SetState("GAME_STATE_MAIN", {GameStateMain::back_to_mode, EModType::PVP2V2});
    }
}

// ---- what they are asked for

void OpenScreen(int32_t screen, int32_t argument) {
    ScriptView::Open(engine::Concat(screen), argument);
}
void CloseScreen(int32_t screen) {
    ScriptView::Close(engine::Concat(screen));
}
void OpenPlainPage(const std::string& title) {
    HallScreens::Open<PlainPageUI>([title](PlainPageUI& page) { page.Open({.title = TextOf(title)}); });
}

constexpr EventRow events[] = {
    When<EVENT_DEFINE::YVK_OPEN_UI, OpenScreen>(),
    When<EVENT_DEFINE::YVK_CLOSE_UI, CloseScreen>(),
    When<EVENT_DEFINE::OPEN_PLAIN_PAGE, OpenPlainPage>(),
    When<EVENT_DEFINE::WPVP_CREAT_ROOM, WPVPCreatRoom>(),
    When<EVENT_DEFINE::GOTO_PVP2V2_UI, GoToPvp2v2UI>(),
};

}  // namespace

namespace features {
extern const Feature scripts{.screens = screens,
                             .hall_buttons = hall_buttons,
                             .states = states,
                             .handlers = handlers,
                             .ways = ways,
                             .events = events};
}

}  // namespace game
