#include "app/handlers/trouble_handlers.h"

#include "app/game.h"
#include "app/states/current_state.h"
#include "app/text/error_code_utils.h"
#include "base/string_data.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/constants/define.h"
#include "net/messages/battle.h"
#include "net/messages/friends.h"
#include "net/messages/story.h"
#include "net/udp_net_manager.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/logo_scene_canvas_ui.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/login/user_login_ui.h"

namespace game {

namespace {

using Action = engine::Callback<void()>;

std::string Text(std::string_view key) {
    return tolvi::StringData::Instance().GetString(key);
}

std::string ErrorText(const S2C_MessageVO& message) {
    return ErrorCodeUtils::GetErrorCodeTips(message.GetData<S2C_Lobby_Error>());
}

// On whichever scene is shown. The title is a key.
void Tell(const std::string& text, const Action& action = {}, std::string_view title = "SYSTEM_TIPS_1") {
    if (auto* canvas = LogoSceneCanvasUI::Instance()) {
        canvas->loginErrorUI->OpenError(text, Text(title), action);
    } else if (ErrorUI* dialog = UIUtils::GetErrorUI()) {
        dialog->OpenError(text, Text(title), action);
    }
}

void Restart() {
    if (Game* game = Game::Instance()) game->Restart();
}

void NoBattleServer(const S2C_MessageVO&) {
    Tell(Text("SYSTEM_TIPS_269"), {}, "KEY_ERROR_1");
}

void NetWorkError(const S2C_MessageVO&) {
    Tell(Text("KEY_ERROR_1"), {}, "KEY_ERROR_1");
}

void GlobalError(const S2C_MessageVO& message) {
    // Before the hall there is nothing to go on with.
    const bool is_start = LogoSceneCanvasUI::Instance() != nullptr;
    Tell(ErrorText(message), is_start ? Action([] { engine::Runtime::Current().Quit(); }) : Action());
}

// The session is over. The only way on is a new start.
void EndSession(const S2C_MessageVO& message) {
    UDPNetManager::Instance().CloseConnect();
    Tell(ErrorText(message), &Restart);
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
    Tell(ErrorText(message));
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
        {VERIFY_CODE, GetVerifyCode},
        {AB_VERSION_PUSH, ABVersionPush},
    };
    return handlers;
}

}  // namespace game
