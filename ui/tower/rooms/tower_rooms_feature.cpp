#include <algorithm>

#include "app/chat/chat_data_manager.h"
#include "app/feature.h"
#include "app/game.h"
#include "app/rooms/room_requests.h"
#include "app/rooms/room_state.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/tower/tower_db_manager.h"
#include "app/stores/tower/tower_events.h"
#include "engine/core/text.h"
#include "net/messages/rooms.h"
#include "net/messages/tower.h"
#include "ui/base/ui_utils.h"
#include "ui/rooms/room_password_ui.h"
#include "ui/tower/rooms/tower_room_player_ui.h"
#include "ui/tower/rooms/tower_rooms.h"

// The rooms for two players who climb the tower together.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t both = 2;

RoomLevel ClimbOf(int32_t difficulty) {
    return {.seats = both,
            .name = engine::Concat("TOWER_LEVEL_0", difficulty),
            .chapter = "SYSTEM_TIPS_822",
            .landscape = "backdrop/tower"};
}
RoomLevel BattleOf(int32_t) {
    return {.seats = both,
            .name = "TOWER_ROOM_GUARD",
            .chapter = "SYSTEM_TIPS_822",
            .landscape = "backdrop/tower"};
}

int32_t PlayedTeam() {
    return TowerDBManager::Instance().team_archive_index;
}

}  // namespace

constexpr RoomRules tower_team_room{
    .mode = GameMode::tower,
    .chat = RecordChatGameMode::tower,
    .prepare = "GAME_STATE_TOWER_PREPARE",
    .entry = "GAME_STATE_TOWER_MAIN",
    .chat_page = ChatFromUI::TOWER_TEAM_ROOM,
    .has_practice = true,
    .level = ClimbOf,
    .join = [](int32_t room, const std::string&) { Server::Send(ask::TOWER_JOIN_ROOM, {.int_value = room}); },
    .quit = [](int32_t room) { Server::Send(ask::TOWER_TEAM_QUIT_ROOM, C2S_QuitRoom{.room_id = room}); },
    .ready = SetReadyBy<ask::PLAYER_READY>,
    .start = [](int32_t) { Server::Send(ask::TOWER_TEAM_START); },
    .kick = AskOfMember<ask::TOWER_TEAM_KICK_PLAYER>,
    .hand_over = AskOfMember<ask::TRANSFER_ROOM_LEADER>,
    .invite = [](int32_t,
                 int32_t player) { Server::Send(ask::TOWER_INVITE_FRIEND_JOIN_ROOM, {.int_value = player}); },
    .has_company = true,
    .shows_pets = true,
    .has_plain_names = true,
    .hides_applications = true,
    .begins_quietly = true,
    .needs_others = true,
    .voice = true,
};

constexpr RoomRules tower_battle_room{
    .mode = GameMode::tower,
    .chat = RecordChatGameMode::tower,
    .prepare = "GAME_STATE_TOWER_PREPARE",
    .entry = "GAME_STATE_TOWER_MAIN",
    .chat_page = ChatFromUI::TOWER_TEAM_ROOM,
    .level = BattleOf,
    .quit = [](int32_t) { Server::Send(ask::TOWER_2P_QUIT_ROOM); },
    .ready = SetReadyBy<ask::PLAYER_READY>,
    .start = [](int32_t) { Server::Send(ask::TOWER_2P_ROOM_START, {.int_value = PlayedTeam()}); },
    .kick = AskOfMember<ask::TOWER_TEAM_KICK_PLAYER>,
    .hand_over = AskOfMember<ask::TRANSFER_ROOM_LEADER>,
    .invite =
        [](int32_t, int32_t player) {
            Server::Send(ask::TOWER_INVITE_2P_ROOM,
                         {.target_session_id = player, .archive_index = PlayedTeam()});
        },
    .has_company = true,
    .shows_pets = true,
    .has_plain_names = true,
    .hides_applications = true,
    .begins_quietly = true,
    .needs_others = true,
    .voice = true,
};

namespace {

class GameStateTowerPrepare final
    : public RoomState<tower_team_room, TowerRoomPlayerUI, S2C_TowerTeamRoomInfo> {
  public:
    using RoomState::RoomState;

  protected:
    void DelayEnter(TowerRoomPlayerUI& screen) override {
        RoomState::DelayEnter(screen);
        for (const auto refusal : {answer::TOWER_2P_ROOM_START_ERROR, answer::TOWER_INVITE_2P_ROOM_ERROR})
            Listen(refusal, Bind<&UIUtils::ShowRefusal>());
    }
};

// Moves the leader to the first seat, and stores the room.
template <const RoomRules& rules, class Record>
void Take(const Record& told) {
    Record room = told;
    const auto leader = std::ranges::find_if(
        room.players, [&](const auto& player) { return player.session_id == room.leader_id; });
    if (leader != room.players.end()) std::iter_swap(room.players.begin(), leader);
    Rooms::Take<rules>(room);
}
// One without a battle leads nobody into it.
void TakeBattleRoom(const S2C_TowerTeam2PRoomInfo& room) {
    if (room.battle_id >= 0) return Take<tower_battle_room>(room);
    BattleReadyManager::Instance().room_id = room.room_id;
}

// Players also leave the tower without having a room. One who sees a room is led out of it, whatever is known
// of it.
bool IsInRoom(const RoomRules& rules) {
    return Rooms::Current() ? Rooms::Current() == &rules : Rooms::Seen() == &tower_team_room;
}
// Of the battle that the player was called to. It may not be the one that he has played last.
void PrepareForBattle(const S2C_TeamTowerInfo& climb) {
    TowerDBManager::Instance().UpdateTeamTowerInfo(climb);
    if (const auto screen = HallScreens::Held<TowerRoomPlayerUI>(); screen && screen->Visible())
        screen->UpdatePlayerUI(Rooms::Present(), false);
}
// The climb has begun. The room closes, and each player goes on alone until a battle needs both; also one who
// looks at somebody's page meanwhile.
void ContinueArchive(const S2C_TeamTowerInfo& climb) {
    constexpr int32_t team_climb = 1;  // the tower's state opens with it
    Game* game = Game::Instance();
    if (Rooms::Current() == &tower_battle_room) return PrepareForBattle(climb);
    if (!game || !IsInRoom(tower_team_room)) return;
    ChatDataManager::Instance().QuitLobbyRoomChannel(tower_team_room.chat);
    Rooms::Forget();
    game->SetState(tower_team_room.entry, {team_climb, climb});
}
void LeaveTeamRoom() {
    if (IsInRoom(tower_team_room)) Rooms::Leave<tower_team_room>();
}
// Leads back to the climb, where the battle can still be fought.
void LeaveBattleRoom() {
    constexpr int32_t team_climb = 4;  // the tower's state opens with it
    Game* game = Game::Instance();
    const bool was_there = game && game->IsState(tower_battle_room.prepare);
    if (!IsInRoom(tower_battle_room)) return;
    Rooms::Leave<tower_battle_room>();
    if (was_there && PlayedTeam() != TowerDBManager::alone)
        game->SetState(tower_battle_room.entry, {team_climb});
}
void BeKicked() {
    Rooms::Current() == &tower_battle_room ? Rooms::BeKicked<tower_battle_room>()
                                           : Rooms::BeKicked<tower_team_room>();
}

constexpr const RoomRules* rooms[] = {&tower_team_room, &tower_battle_room};
constexpr MessageHandler handlers[] = {
    On<answer::TOWER_CREATE_TEAM_ROOM, &Take<tower_team_room, S2C_TowerTeamRoomInfo>>(),
    On<answer::TOWER_JOIN_2P_ROOM, TakeBattleRoom>(),
    On<answer::TOWER_TEAM_QUIT_ROOM, LeaveTeamRoom>(),
    On<answer::TOWER_2P_QUIT_ROOM, LeaveBattleRoom>(),
    On<answer::TOWER_TEAM_KICK_PLAYER, BeKicked>(),
    On<answer::TOWER_JOIN_ROOM, &RoomPasswordUI::JoinFinished>(),
    On<answer::TOWER_JOIN_ROOM_ERROR, &RoomPasswordUI::JoinRefused>(),
    On<answer::TOWER_JOIN_2P_ROOM_ERROR, &UIUtils::ShowRefusal>(),
};
constexpr EventRow events[] = {When<EVENT_DEFINE::TOWER_TEAM_CLIMB, ContinueArchive>()};
constexpr HallScreenRow screens[] = {
    HallScreen<TowerRoomPlayerUI>("mainui/tian_mo_ta_room", "towerRoomPlayerUIRoot")};
constexpr StateRow states[] = {GameState<GameStateTowerPrepare>("GAME_STATE_TOWER_PREPARE")};

}  // namespace

namespace features {
extern const Feature tower_rooms{
    .screens = screens, .states = states, .handlers = handlers, .rooms = rooms, .events = events};
}

}  // namespace game
