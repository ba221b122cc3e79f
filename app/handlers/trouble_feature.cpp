#include "app/chat/voice/room_voice.h"
#include "app/feature.h"
#include "app/game.h"
#include "app/rooms/room_invites.h"
#include "app/scenes/scene_dialogs.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/states/current_state.h"
#include "app/states/state_events.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/stores/store.h"
#include "app/text/error_code_utils.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/mode_rows.h"
#include "battle/loop/run_in_battle.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "config/constants/define.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/friends.h"
#include "net/messages/gve.h"
#include "net/messages/items.h"
#include "net/messages/story.h"
#include "net/udp_net_manager.h"
#include "ui/canvases/logo_scene_canvas_ui.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

namespace {

std::string ErrorText(const S2C_Lobby_Error& error) {
    return ErrorCodeUtils::GetErrorCodeTips(error);
}

void NoBattleServer() {
    SceneDialogs::ShowError(TextOf("SYSTEM_TIPS_269"), {}, "KEY_ERROR_1");
}

void NetWorkError() {
    SceneDialogs::ShowError(TextOf("KEY_ERROR_1"), {}, "KEY_ERROR_1");
}

void GlobalError(const S2C_Lobby_Error& error) {
    constexpr int32_t room_is_full = 1908;  // for who has invited somebody
    if (error.error_code == room_is_full) RoomInvites::Instance().TakeBackLatest();
    // Before the hall there is nothing to go on with.
    engine::Callback<void()> way_on;
    if (LogoSceneCanvasUI::Instance()) way_on = [] { engine::Runtime::Current().Quit(); };
    SceneDialogs::ShowError(ErrorText(error), way_on);
}

void EndSession(const S2C_Lobby_Error& error) {
    RoomVoice::Current().Leave();
    if (Game* game = Game::Instance()) game->EndSession(ErrorText(error));
}

// After a battle the player belongs to the lobby again, unless its result is still to be seen.
void ReconnectLobbyServer() {
    if (BattleUserDBManager::Instance().userDB.current_game_mode != GameMode::no_in_game) return;
    const Settlement* settlement = FindSettlement(CurrentState::Name());
    if (settlement && settlement->holds_lobby_back) return;
    UDPNetManager::Instance().MustBeConnet(DEFINE::CURRENT_SERVER, DEFINE::Port, [](bool) {
        if (Game* game = Game::Instance()) game->is_connect_lobby_server = true;
    });
}

// The next rewards are those of a battle again.
void EndSweep() {
    StoryDBManager::Instance().isSweep = false;
}
void RefuseSweep(const S2C_Lobby_Error& error) {
    EndSweep();
    SceneDialogs::ShowRefusal(error);
}

// A minor's time is over. Battles that others take part in end at once.
void Rec_UNDER_AGE_TIME_LIMIT() {
    constexpr uint32_t shared =
        ModeFamily::gve | ModeFamily::raid | ModeFamily::mgve | ModeFamily::versus | ModeFamily::endless;
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    if (!IsMode(mode, shared)) return;
    RunInBattle([mode] {
        if (BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(mode))
            battle->ForceGameOver();
    });
}

void GetVerifyCode(const S2C_CaptchaInfo& data) {
    Game* game = Game::Instance();
    if (!game) return;
    game->s2c_captcha_info = data;
    const Settlement* settlement = FindSettlement(CurrentState::Name());
    if (settlement && settlement->holds_captcha_back) return;
    if (CurrentState::Is("GAME_STATE_BATTLE_FORCE_OVER")) return;  // it shows it, too, when it is left
    game->CheckCaptcha();
}

// Heroes who are away can't come along.
void CheckEnterRoom() {
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    if (!hall) return;
    const auto show_them = [] {
        YVKBridgeManager::Instance().OpenDispatchUI(Store<UserCurrentDBVO>().session_id, "");
    };
    hall->confirmUI->ShowConfirm(TextOf("SYSTEM_TIPS_1407"), show_them, TextOf("SYSTEM_TIPS_1"));
}

void ABVersionPush(const S2C_ABVersionInfos& data) {
    if (Game* game = Game::Instance()) game->documents.ABVersionPush(data);
}

namespace answer = S2C_MESSAGE_TYPE;
constexpr MessageHandler handlers[] = {
    On<answer::BATTLE_FINISH_REPLY, ReconnectLobbyServer>(),
    On<answer::ALL_BATTLE_SERVER_IS_FUCKED, NoBattleServer>(),
    On<answer::NET_WORK_ERROR, NetWorkError>(),
    On<answer::GLOBAL_ERROR_MESSAGE, GlobalError>(),
    On<answer::KICK_ERROR, EndSession>(),
    On<answer::KICK_OFFLINE_ERROR, EndSession>(),
    On<answer::ADD_FRIENDS_FINISH_ERROR, SceneDialogs::ShowRefusal>(),
    On<answer::STORY_PASS_LEVEL_ERROR, RefuseSweep>(),
    On<answer::BUY_STORY_STAMINA_ERROR, SceneDialogs::ShowRefusal>(),
    On<answer::GVE_SHOP_DAILY_CHOOSE_ERROR, SceneDialogs::ShowRefusal>(),
    On<answer::BUY_ENERGY_HOT_ERROR, SceneDialogs::ShowRefusal>(),
    On<answer::UNDER_AGE_TIME_LIMIT, Rec_UNDER_AGE_TIME_LIMIT>(),
    On<answer::VERIFY_CODE, GetVerifyCode>(),
    On<answer::CHECK_DISPATCH_ENTER_ROOM_ERROR, CheckEnterRoom>(),
    On<answer::AB_VERSION_PUSH, ABVersionPush>(),
};
constexpr EventRow trouble_events[] = {
    When<EVENT_DEFINE::RECONNECT_SUCCESS, EndSweep>(),  // its answer is lost
};

}  // namespace

// What the server says when something is wrong: errors, kicks, bans and riddles for machines.
namespace features {
extern const Feature trouble{.handlers = handlers, .events = trouble_events};
}

}  // namespace game
