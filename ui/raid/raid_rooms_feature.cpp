#include "app/battles/prepare_battle.h"
#include "app/battles/raid_files.h"
#include "app/feature.h"
#include "app/rooms/room_events.h"
#include "app/rooms/room_requests.h"
#include "app/rooms/room_state.h"
#include "app/stores/people/invitations.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/progress/raid_progress.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/levels/raid_rules.h"
#include "net/messages/account.h"
#include "net/messages/raid_room.h"
#include "net/messages/rooms.h"
#include "ui/base/ui_utils.h"
#include "ui/raid/raid_room_player_ui.h"
#include "ui/rooms/room_password_ui.h"

// The room in which friends meet for a raid.
namespace game {

namespace EVENT_DEFINE {
// RAID_JOIN_PASSWORD_ROOM: the player wants to join a room with a password. RAID_INVITE_FRIEND_TO_HOT: he has
// invited somebody. DataStateManager has the room, and the password or the friend.
EVENT(RAID_JOIN_PASSWORD_ROOM)
EVENT(RAID_INVITE_FRIEND_TO_HOT)
}  // namespace EVENT_DEFINE

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

const RaidPhases* PhaseOfRoom(int32_t battle_level) {
    return PhaseWith(RaidConfigManager::Instance().GetRaidConfigVO(), battle_level);
}

RoomLevel RaidLevelOf(int32_t battle_level) {
    const RaidPhases* phase = PhaseOfRoom(battle_level);
    if (!phase) return {};
    return {.seats = phase->max_player_count,
            .name = phase->phase_name,
            .chapter = phase->raid_show_name,
            .landscape = "backdrop/raid"};
}

// A player can join any level, but only open rooms for levels that he has reached himself.
std::string_view WhyNotIntoRaid(int32_t battle_level, RoomWay way) {
    if (way == RoomWay::Join) return "";
    const RaidPhases* phase = PhaseOfRoom(battle_level);
    return phase && !RaidProgress::Missing(*phase) ? "" : "SYSTEM_TIPS_509";
}

void JoinRaid(int32_t room, const std::string& password) {
    DataStateManager& state = DataStateManager::Instance();
    state.raid_join_room_id = room;
    state.raid_join_room_password = password;
    if (!password.empty()) EVENT_DEFINE::RAID_JOIN_PASSWORD_ROOM.Raise();
    Server::Send(ask::RAID_JOIN_ROOM, {.room_id = room, .pass_word = password});
}
// Joins the raid of an invitation, with the heroes that the player has chosen for it.
void FollowToRaid(int32_t, int32_t) {
    const DataStateManager& state = DataStateManager::Instance();
    Server::Send(ask::RAID_JOIN_ROOM,
                 {.room_id = state.raid_join_room_id, .pass_word = state.raid_join_room_password});
}
void EnterRaidRoom() {
    EVENT_DEFINE::RAID_AGREE_JOIN_ROOM.Raise();
    RoomPasswordUI::JoinFinished();
}
// Also ends the invitation that has led the player here.
void StayOutsideRaid(const S2C_Lobby_Error& why) {
    EVENT_DEFINE::RAID_REFUSE_JOIN_ROOM.Raise();
    RoomPasswordUI::JoinRefused(why);
}

void InviteToRaid(int32_t room, int32_t player) {
    DataStateManager& state = DataStateManager::Instance();
    state.raid_invite_friend_room_id = room;
    state.raid_invite_friend_player_session = player;
    EVENT_DEFINE::RAID_INVITE_FRIEND_TO_HOT.Raise();
    Server::Send(ask::RAID_INVITE, {.room_id = room, .friend_session_id = player});
}

constexpr RoomRules raid_room{
    .mode = GameMode::raid,
    .chat = RecordChatGameMode::raid,
    .prepare = "GAME_STATE_RAID_PREPARE",
    .entry = "GAME_STATE_RAID",
    .chat_page = ChatFromUI::RAID_ROOM,
    .level = RaidLevelOf,
    .why_not = WhyNotIntoRaid,
    .files = [](int32_t) -> std::string { return "raid"; },
    .join = JoinRaid,
    .quit = AskOfRoom<ask::RAID_QUIT_ROOM>,
    .ready = SetReadyBy<ask::PLAYER_READY>,
    .start = AskOfRoom<ask::RAID_START>,
    .kick = AskOfMember<ask::RAID_KICK_PLAYER>,
    .hand_over = AskOfMember<ask::TRANSFER_ROOM_LEADER>,
    .change_sites = ChangeSitesBy<ask::CHANGE_SITE>,
    .modify = {ModifyBy<ask::RAID_MODIFY_ROOM_INFO>, answer::RAID_MODIFY_ROOM_INFO,
               answer::RAID_MODIFY_ROOM_INFO_ERROR},
    .invite = InviteToRaid,
    .waiting = {[] { Server::Send(ask::RAID_ROOM_LIST, {.count = 1}); }, answer::RAID_ROOM_LIST,
                FirstOpenIn<S2C_GetGveRoomList>},
    .invites_guild = true,
    .invites_at_once = true,
    .has_guild_bonus = true,
    .calls = {.as = RecordChatGameMode::raid,
              .by_leader = true,
              .to_all_levels = true,
              .page = ChatChannelType::Chat_Channel_Raid_Call},
    .voice = true,
};
constexpr const RoomRules* raid_rooms[] = {&raid_room};

constexpr MessageHandler room_handlers[] = {
    On<answer::RAID_ROOM_INFO, &Rooms::Take<raid_room, S2C_RaidRoomInfo>>(),
    On<answer::RAID_QUIT_ROOM, &Rooms::Leave<raid_room>>(),
    On<answer::RAID_PLAYER_BE_KICKED, &Rooms::BeKicked<raid_room>>(),
    On<answer::RAID_JOIN_ROOM, EnterRaidRoom>(),
    On<answer::RAID_JOIN_ROOM_ERROR, StayOutsideRaid>(),
    On<answer::RAID_CREATE_ROOM_ERROR, &UIUtils::ShowRefusal>(),
    On<answer::RAID_INVITE, &Invitations::UpdateInviteRaidList>(),
};
constexpr EventRow room_events[] = {When<EVENT_DEFINE::RAID_SEND_POLLUTE_HEROES, FollowToRaid>()};
constexpr StateRow room_states[] = {
    GameState<RoomState<raid_room, RaidRoomPlayerUI, S2C_RaidRoomInfo>>("GAME_STATE_RAID_PREPARE")};
constexpr HallScreenRow room_screens[] = {
    HallScreen<RaidRoomPlayerUI>("mainui/raid_room_info_ui", "raidRoomPlayerUIRoot")};

// For the name of a battle: opens a room and starts the raid alone. A leader of several parts sits in the
// last one, so that the next player gets the first, and each part is fought by somebody.
void StartRaidRoom(int32_t digits) {
    const S2C_RaidStartBattleInfo raid = FindRaid(digits);
    const RaidPhases* phase =
        RaidConfigManager::Instance().GetRaidPhaseByPhaseId(raid.phase, raid.level, raid.difficulty);
    if (!phase) return UIUtils::ShowError("战斗数据加载失败，请重试");
    Preparation& next = NextBattle();
    next.Listen(answer::RAID_CREATE_ROOM,
                [last = phase->max_player_count - 1](const S2C_CreatorRoomFinish& room) {
                    Server::Send(ask::RAID_TAKE_SEAT, {.int_value = last});
                    StartWithCompany(ask::RAID_START, C2S_StartBattle{.room_id = room.room_id});
                });
    next.Ask(ask::RAID_CREATE_ROOM,
             {.level = BattleOf(RaidConfigManager::Instance().GetRaidConfigVO(), *phase)});
}
constexpr BattleRow room_battles[] = {{"raid_room", StartRaidRoom}};

}  // namespace

namespace features {
extern const Feature raid_rooms{.screens = room_screens,
                                .states = room_states,
                                .handlers = room_handlers,
                                .battles = room_battles,
                                .rooms = game::raid_rooms,
                                .events = room_events};
}

}  // namespace game
