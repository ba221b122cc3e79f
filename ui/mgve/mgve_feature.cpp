#include <algorithm>
#include <utility>

#include "app/feature.h"
#include "app/rooms/room_requests.h"
#include "app/rooms/room_state.h"
#include "app/states/game_state_main.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/user_db_manager.h"
#include "config/constants/mode_type.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "net/messages/mgve.h"
#include "ui/base/ui_utils.h"
#include "ui/mgve/mgve_lobby_ui.h"
#include "ui/mgve/mgve_match_success_ui.h"
#include "ui/mgve/mgve_room_ui.h"
#include "ui/rooms/room_password_ui.h"

// The lobby and the rooms in which players fight the boss of the week together.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

RoomLevel LevelOf(int32_t id) {
    const MGveLevelInfo* level = MGveLevelCampaignConfigManager::Instance().GetLevelInfo(id);
    if (!level) return {};
    return {.seats = level->room_player_num, .name = level->name, .chapter = "HALL_MGVE"};
}

void JoinAny(int32_t level) {
    Server::Send(ask::MGVE_QUICK_JOIN_ROOM,
                 {.player_skill_id = Store<PetCollection>().mgve_player_skill_id,
                  .ban_card_pool_index = UserDBManager::Instance().ban_card_pool_index,
                  .level = level});
}
// The name is ignored: the server names the room after its boss.
void CreateRoom(int32_t level, const std::string&, const std::string& password) {
    Server::Send(ask::MGVE_CREATE_ROOM,
                 {.pass_word = password,
                  .level = level,
                  .player_skill_id = Store<PetCollection>().mgve_player_skill_id,
                  .ban_card_pool_index = UserDBManager::Instance().ban_card_pool_index});
}

std::vector<int32_t> Bosses() {
    std::vector<int32_t> levels;
    for (const MGveLevelInfo& boss : MGveLevelCampaignConfigManager::Instance().GetLevelInfos())
        levels.push_back(boss.level);
    return levels;
}

constexpr RoomRules mgve_room{
    .mode = GameMode::mgve,
    .chat = RecordChatGameMode::mgve,
    .prepare = "GAME_STATE_MGVE_PREPAER",
    .entry = "GAME_STATE_MGVE_CREATROOM",
    .chat_page = ChatFromUI::MGVE_ROOM,
    .has_practice = true,
    .level = LevelOf,
    .files = [](int32_t) -> std::string { return "endless"; },
    .join = JoinBy<ask::MGVE_JOIN_ROOM, &PetCollection::mgve_player_skill_id>,
    .join_any = {JoinAny, answer::MGVE_ROOM_INFO, answer::MGVE_ROOM_INFO_ERROR},
    .create = {CreateRoom, answer::MGVE_ROOM_INFO, answer::MGVE_CREATE_ROOM_ERROR},
    .quit = AskOfRoom<ask::MGVE_QUIT_ROOM>,
    .ready = SetReadyBy<ask::MGVE_PLAYER_READY>,
    .start = AskOfRoom<ask::MGVE_START_BATTLE>,
    .kick = AskOfMember<ask::MGVE_KICK_PLAYER>,
    .hand_over = AskOfMember<ask::MGVE_TRANSFER_ROOM_LEADER>,
    .modify = {ModifyBy<ask::MODIFY_MGVE_ROOM_INFO>, answer::MODIFY_MGVE_ROOM_INFO,
               answer::MODIFY_MGVE_ROOM_INFO_ERROR},
    .levels = Bosses,
    .invite = InviteBy<ask::MGVE_INVITE_FRIEND_JOIN_ROOM>,
    .waiting = {[] { Server::Send(ask::MGVE_GET_ROOM_LIST, {.count = 1, .level = 1}); },
                answer::MGVE_GET_ROOM_LIST, FirstOpenIn<S2C_GetRoomList>},
    .invites_guild = true,
    .invites_by_card = true,
    .has_company = true,
    .shows_pets = true,
    .is_called_by_level = true,
    .needs_others = true,
    .calls = {.as = RecordChatGameMode::mgve,
              .by_leader = true,
              .to = CallChannel::Mgve,
              .to_all_levels = true,
              .page = ChatChannelType::Chat_Channel_Mgve_Call},
    .voice = true,
};
constexpr const RoomRules* rooms[] = {&mgve_room};

class GameStateMGveCreatRoom final : public ScreenState<MGVECreateRoomUI> {
  public:
    using ScreenState::ScreenState;

  protected:
    void DelayEnter(MGVECreateRoomUI& lobby) override {
        lobby.Open();
        Listen(lobby.btn_close, Bind<&GameStateMGveCreatRoom::Close>(this));
        LeadToPlayers();
        TakeTempChats(ChatFromUI::MGVE_COMMON);
        TellGuides();
    }

  private:
    void Close() {
        BackToChoice({GameStateMain::back_to_mode, EModType::TwoCoop});
        Server::Send(ask::MGVE_QUIT_ROOM, {.room_id = BattleReadyManager::Instance().room_id});
    }
};

// The members sit side by side, and their leader first.
void TakeRoom(const S2C_MGVERoomInfo& told) {
    S2C_MGVERoomInfo room = told;
    room.sites.clear();
    for (const S2C_RoomPlayerInfo& member : room.player_state_list) room.sites.push_back(member.session_id);
    const auto leader = std::ranges::find(room.sites, room.room_leader_session_id);
    if (leader != room.sites.end()) std::swap(*leader, room.sites.front());
    Rooms::Take<mgve_room, S2C_MGVERoomInfo>(room);
}

constexpr MessageHandler handlers[] = {
    On<answer::MGVE_ROOM_INFO, TakeRoom>(),
    On<answer::MGVE_QUIT_ROOM_FINISH, &Rooms::Leave<mgve_room>>(),
    On<answer::MGVE_PLAYER_BE_KICKED, &Rooms::BeKicked<mgve_room>>(),
    On<answer::MGVE_CREATE_ROOM_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::MGVE_ROOM_INFO_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::MGVE_TRANSFER_ROOM_LEADER_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::MGVE_JOIN_ROOM_ERROR, &RoomPasswordUI::JoinRefused>(),
    On<answer::MGVE_JOIN_ROOM_FINISH, &RoomPasswordUI::JoinFinished>(),
    On<answer::MGVE_MATCH_SUCCESS, &MGVEMatchSuccessUI::Offer>(),
};
constexpr StateRow states[] = {
    GameState<GameStateMGveCreatRoom>("GAME_STATE_MGVE_CREATROOM"),
    GameState<RoomState<mgve_room, MGveRoomPlayerUI, S2C_MGVERoomInfo>>("GAME_STATE_MGVE_PREPAER"),
};
constexpr HallScreenRow screens[] = {
    HallScreen<MGVECreateRoomUI>("mainui/gve_creat_room_ui_2v2_new", "mgveCreateRoomUIRoot"),
    HallScreen<MGveRoomPlayerUI>("mainui/mgve_room_info_ui_new", "mgveRoomPlayerUIRoot"),
    HallScreen<MGVEMatchSuccessUI>("mainui/mgve_match_success", "mgveMatchSuccessUIRoot"),
};

// What the automatic player presses: he opens a room, and waits there.
constexpr Way ways[] = {
    {.widget = "creat_room_button", .towards = "GAME_STATE_MGVE_PREPAER"},
    {.widget = "btn_create_room", .towards = "GAME_STATE_MGVE_PREPAER"},
    {.widget = "btn_close", .towards = "GAME_STATE_MAIN", .in = "GAME_STATE_MGVE_CREATROOM"},
};

}  // namespace

namespace features {
extern const Feature mgve{
    .screens = screens, .states = states, .handlers = handlers, .rooms = rooms, .ways = ways};
}

}  // namespace game
