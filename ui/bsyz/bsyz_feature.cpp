#include "app/feature.h"
#include "app/rooms/room_requests.h"
#include "app/rooms/room_state.h"
#include "app/stores/progress/campaign_progress.h"
#include "net/messages/rooms.h"
#include "net/messages/win_or_die.h"
#include "ui/base/ui_utils.h"
#include "ui/bsyz/bsyz_levels.h"
#include "ui/bsyz/bsyz_lobby_ui.h"
#include "ui/bsyz/bsyz_room_player_ui.h"
#include "ui/rooms/room_password_ui.h"
#include "ui/scripts/hosted_state.h"

// The lobby of sieges, in which players hold out together against enemies on all sides.
namespace game {

namespace EVENT_DEFINE {
EVENT(BSYZ_JOIN_PASSWORD_ROOM)  // the player has told the password of a room
EVENT(BSYZ_CLEAR_ROOM_SUCCESS)  // the player stands in a room
}  // namespace EVENT_DEFINE

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

void JoinRoom(int32_t room, const std::string& password) {
    Store<CampaignProgress>().bsyz_password = password;
    if (!password.empty()) EVENT_DEFINE::BSYZ_JOIN_PASSWORD_ROOM.Raise();
    Server::Send(ask::BSYZ_JOIN_ROOM, {.room_id = room, .password = password});
}

void JoinAny(int32_t level) {
    Server::Send(ask::BSYZ_QUICK_JOIN_ROOM, {.int_value = level});
}
void CreateRoom(int32_t level, const std::string& name, const std::string& password) {
    Server::Send(ask::BSYZ_CREATE_ROOM, {.room_name = name, .password = password, .level = level});
}

constexpr RoomRules bsyz_room{
    .mode = GameMode::bsyz,
    .chat = RecordChatGameMode::bsyz,
    .prepare = "GAME_STATE_BSYZ_PREPARE",
    .entry = "GAME_STATE_BSYZ_CREATEROOM",
    .chat_page = ChatFromUI::BSYZ_ROOM,
    .has_practice = true,
    .level = BSYZLevels::RoomOf,
    .files = [](int32_t) -> std::string { return "bsyz"; },
    .join = JoinRoom,
    .join_any = {JoinAny, answer::BSYZ_QUICK_JOIN_ROOM, answer::BSYZ_QUICK_JOIN_ROOM_ERROR},
    .create = {CreateRoom, answer::BSYZ_CREATE_ROOM, answer::BSYZ_CREATE_ROOM_ERROR},
    .has_names = true,
    .quit = [](int32_t) { Server::Send(ask::BSYZ_QUIT_ROOM); },
    .ready = SetReadyBy<ask::PLAYER_READY>,
    .start = [](int32_t) { Server::Send(ask::WIN_OR_DIE_START_BATTLE); },
    .kick = AskOfMember<ask::BSYZ_KICK_PLAYER>,
    .hand_over = AskOfMember<ask::TRANSFER_ROOM_LEADER>,
    .modify = {ModifyBy<ask::BSYZ_MODIFY_ROOM_INFO>, answer::BSYZ_MODIFY_ROOM_INFO,
               answer::BSYZ_MODIFY_ROOM_INFO_ERROR},
    .invite = InviteBy<ask::BSYZ_INVITE>,
    .waiting = {[] { Server::Send(ask::BSYZ_ROOM_LIST, {.level = 0}); }, answer::BSYZ_ROOM_LIST,
                FirstOpenIn<S2C_LobbyWinOrDiePageRoomInfos>},
    .invites_guild = true,
    .is_listed = true,
    .hides_applications = true,
    .taken = [](const RoomView&) { EVENT_DEFINE::BSYZ_CLEAR_ROOM_SUCCESS.Raise(); },
    .calls = {.as = RecordChatGameMode::bsyz},
    .voice = true,
};
constexpr const RoomRules* rooms[] = {&bsyz_room};

class GameStateBSYZCreateRoom final : public ScriptedState<BSYZCreateRoomUI> {
  public:
    using ScriptedState::ScriptedState;

  protected:
    void InitWith(const tolvi::StateData& data) override {
        if (data.Count() > 0) battle_level_ = data.Get<int32_t>(0);
    }
    void Enter() override {
        ScriptedState::Enter();
        YVKBridgeManager::Instance().OpenBSYZCreateRoomUI();
    }
    void DelayEnter(BSYZCreateRoomUI& lobby) override {
        lobby.Open(battle_level_);
        GoBackWith(lobby.btn_close);
        LeadToPlayers();
        TakeTempChats(ChatFromUI::BSYZ_COMMON);
        TellGuides();
    }

  private:
    int32_t battle_level_ = BSYZLevels::first;
};

constexpr StateRow states[] = {
    GameState<GameStateBSYZCreateRoom>("GAME_STATE_BSYZ_CREATEROOM"),
    GameState<RoomState<bsyz_room, BSYZRoomPlayerUI, S2C_WinOrDieRoomInfo>>("GAME_STATE_BSYZ_PREPARE"),
};
constexpr MessageHandler handlers[] = {
    On<answer::BSYZ_ROOM_INFO, &Rooms::Take<bsyz_room, S2C_WinOrDieRoomInfo>>(),
    On<answer::BSYZ_QUIT_ROOM, &Rooms::Leave<bsyz_room>>(),
    On<answer::BSYZ_PLAYER_BE_KICKED, &Rooms::BeKicked<bsyz_room>>(),
    On<answer::BSYZ_JOIN_ROOM, &RoomPasswordUI::JoinFinished>(),
    On<answer::BSYZ_JOIN_ROOM_ERROR, &RoomPasswordUI::JoinRefused>(),
    On<answer::BSYZ_QUICK_JOIN_ROOM_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::BSYZ_CREATE_ROOM_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::BSYZ_START_BATTLE_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::BSYZ_ROOM_INFO_ERROR, &UIUtils::ShowRefusal>(),
};
constexpr HallScreenRow screens[] = {
    HallScreen<BSYZCreateRoomUI>("mainui/bsyz_creat_room_ui", "bSYZCreateRoomUIRoot"),
    HallScreen<BSYZRoomPlayerUI>("mainui/gve_room_info_ui_wu_xian_chong_feng", "bSYZRoomPlayerUIRoot"),
};

// What the automatic player presses: he opens a room, and waits there.
constexpr Way ways[] = {
    {.widget = "creat_room_button", .towards = "GAME_STATE_BSYZ_PREPARE"},
    {.widget = "btn_create_room", .towards = "GAME_STATE_BSYZ_PREPARE"},
    {.widget = "btn_close", .towards = "GAME_STATE_MAIN", .in = "GAME_STATE_BSYZ_CREATEROOM"},
};

}  // namespace

namespace features {
extern const Feature bsyz{
    .screens = screens, .states = states, .handlers = handlers, .rooms = rooms, .ways = ways};
}

}  // namespace game
