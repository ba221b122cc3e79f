#include "app/handlers/trouble_handlers.h"

#include "app/game.h"
#include "app/states/current_state.h"
#include "app/text/error_code_utils.h"
#include "base/string_data.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/run_in_battle.h"
#include "battle/modes/battle_data.h"
#include "config/constants/define.h"
#include "net/messages/battle.h"
#include "net/messages/friends.h"
#include "net/messages/story.h"
#include "net/udp_net_manager.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/logo_scene_canvas_ui.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/start/user_login_ui.h"

namespace game {

namespace {

std::string Text(std::string_view key) {
    return tolvi::StringData::Instance().GetString(key);
}

std::string ErrorText(const S2C_MessageVO& message) {
    return ErrorCodeUtils::GetErrorCodeTips(message.GetData<S2C_Lobby_Error>());
}

void Restart() {
    if (Game* game = Game::Instance()) game->Restart();
}

void NoBattleServer(const S2C_MessageVO&) {
    UIUtils::ShowError(Text("SYSTEM_TIPS_269"), {}, "KEY_ERROR_1");
}

void NetWorkError(const S2C_MessageVO&) {
    UIUtils::ShowError(Text("KEY_ERROR_1"), {}, "KEY_ERROR_1");
}

void GlobalError(const S2C_MessageVO& message) {
    // Before the hall there is nothing to go on with.
    engine::Callback<void()> way_on;
    if (LogoSceneCanvasUI::Instance()) way_on = [] { engine::Runtime::Current().Quit(); };
    UIUtils::ShowError(ErrorText(message), way_on);
}

// The session is over. The only way on is a new start.
void EndSession(const S2C_MessageVO& message) {
    UDPNetManager::Instance().CloseConnect();
    UIUtils::ShowError(ErrorText(message), &Restart);
}

void GameLoginError(const S2C_MessageVO& message) {
    auto* hall = MainSceneCanvasUI::Instance();
    if (!hall || hall->userLoginUI->Visible()) return;  // the start screen tells it
    hall->error_ui->OpenError(ErrorText(message), Text("SYSTEM_TIPS_1"), [] {
        if (auto* canvas = MainSceneCanvasUI::Instance()) canvas->userLoginUI->OpenLogin();
    });
}

// What the server has refused, where nothing else follows.
void OpenErrorUI(const S2C_MessageVO& message) {
    UIUtils::ShowError(ErrorText(message));
}

// After a battle the player belongs to the lobby again, unless its result is still to be seen.
void ReconnectLobbyServer(const S2C_MessageVO&) {
    if (BattleUserDBManager::Instance().userDB.current_game_mode != GameMode::no_in_game) return;
    for (const std::string_view state :
         {"GAME_STATE_PVP_SETTLEMENT", "GAME_STATE_ANGLE_AND_DEMON_SETTLEMENT", "GAME_STATE_GVE_SETTLEMENT",
          "GAME_STATE_SINGLEPROLOGUE_SETTLEMENT", "GAME_STATE_PVE_SETTLEMENT", "GAME_STATE_STORY_SETTLEMENT",
          "GAME_STATE_MGVE_SETTLEMENT"}) {
        if (CurrentState::Is(state)) return;
    }
    UDPNetManager::Instance().MustBeConnet(DEFINE::CURRENT_SERVER, DEFINE::Port, [](bool) {
        if (Game* game = Game::Instance()) game->is_connect_lobby_server = true;
    });
}

// A minor's time is over. Battles that others take part in end at once.
void UnderAgeTimeLimit(const S2C_MessageVO&) {
    constexpr uint32_t shared =
        ModeFamily::gve | ModeFamily::raid | ModeFamily::mgve | ModeFamily::versus | ModeFamily::endless;
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    if (!IsMode(mode, shared)) return;
    RunInBattle([mode] {
        if (BattleData* battle = BattleData::Of(mode)) battle->ForceGameOver();
    });
}

void GetVerifyCode(const S2C_MessageVO& message) {
    Game* game = Game::Instance();
    if (!game) return;
    game->s2c_captcha_info = message.GetData<S2C_CaptchaInfo>();
    // The results of a battle show it when they are left.
    for (const std::string_view state :
         {"GAME_STATE_GVE_SETTLEMENT", "GAME_STATE_MGVE_SETTLEMENT", "GAME_STATE_SINGLEPROLOGUE_SETTLEMENT",
          "GAME_STATE_PVP_SETTLEMENT", "GAME_STATE_ANGLE_AND_DEMON_SETTLEMENT", "GAME_STATE_WPVP_SETTLEMENT",
          "GAME_STATE_BATTLE_FORCE_OVER"}) {
        if (CurrentState::Is(state)) return;
    }
    game->CheckCaptcha();
}

void ABVersionPush(const S2C_MessageVO& message) {
    if (Game* game = Game::Instance()) game->documents.ABVersionPush(message.GetData<S2C_ABVersionInfos>());
}

}  // namespace

std::span<const MessageHandler> TroubleHandlers() {
    using namespace S2C_MESSAGE_TYPE;
    static const MessageHandler handlers[] = {
        {BATTLE_FINISH_REPLY, ReconnectLobbyServer},
        {ALL_BATTLE_SERVER_IS_FUCKED, NoBattleServer},
        {NET_WORK_ERROR, NetWorkError},
        {GLOBAL_ERROR_MESSAGE, GlobalError},
        {KICK_ERROR, EndSession},
        {KICK_OFFLINE_ERROR, EndSession},
        {GAME_LOGIN_ERROR, GameLoginError},
        {ADD_FRIENDS_FINISH_ERROR, OpenErrorUI},
        {STORY_PASS_LEVEL_ERROR, OpenErrorUI},
        {BUY_STORY_STAMINA_ERROR, OpenErrorUI},
        {UNDER_AGE_TIME_LIMIT, UnderAgeTimeLimit},
        {VERIFY_CODE, GetVerifyCode},
        {AB_VERSION_PUSH, ABVersionPush},
    };
    return handlers;
}

}  // namespace game
