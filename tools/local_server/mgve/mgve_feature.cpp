#include "config/records/battle_levels.h"
#include "net/messages/battle.h"
#include "net/messages/mgve.h"
#include "tools/local_server/rooms/invitations.h"

// Bosses that players fight side by side.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr RoomKind mgve{
    .seats = SeatsOf<MgveBattleConfigVO>,
    .info = TellRoom<answer::MGVE_ROOM_INFO, S2C_MGVERoomInfo>,
    .start = TellStart<answer::MGVE_START_BATTLE_INFO>,
    .players = [](GameService& service, const Room& room) -> Payload {
        return PlayersOf(service, room, Fill::Nobody);
    },
    .tell_players = TellPlayers<answer::MGVE_READY_FINISH, S2C_ReadyFinishData>,
};

constexpr ServerAnswer answers[] = {
    On<ask::MGVE_CREATE_ROOM,
       OpenRoom<mgve, GameMode::mgve, answer::MGVE_CREATE_ROOM_FINISH, answer::MGVE_CREATE_ROOM_ERROR>>(),
    On<ask::MGVE_JOIN_ROOM, JoinRoom<mgve, answer::MGVE_JOIN_ROOM_FINISH, answer::MGVE_JOIN_ROOM_ERROR>>(),
    On<ask::MGVE_INVITE_FRIEND_JOIN_ROOM,
       InviteToRoom<answer::MGVE_INVITE_FRIEND_JOIN_ROOM, S2C_InviteFriendJoinRoom>>(),
    On<ask::MGVE_REFUSE_INVITE_JOIN_ROOM, RefuseInvitation<answer::MGVE_REFUSE_INVITE_JOIN_ROOM>>(),
    On<ask::MGVE_PLAYER_READY, SetReady>(),
    On<ask::MGVE_TRANSFER_ROOM_LEADER, HandRoomOver>(),
    On<ask::MGVE_KICK_PLAYER, KickFromRoom<answer::MGVE_PLAYER_BE_KICKED>>(),
    On<ask::MGVE_QUIT_ROOM, LeaveRoom<answer::MGVE_QUIT_ROOM_FINISH>>(),
    On<ask::MGVE_START_BATTLE, StartRoom>(),
    On<ask::MGVE_READY_FINISH, EnterBattle>(),
    On<ask::MGVE_BATTLE_RESULT, TakeResult<C2S_SendGVEBattleResult>>(),
    On<ask::MGVE_QUIT_BATTLE, LeaveBattle>(),
    On<ask::MGVE_GET_BATTLE_RESULT,
       TellResult<answer::MGVE_GET_BATTLE_RESULT, S2C_MGVEBattleResult, S2C_ReadyFinishData>>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature mgve{.answers = answers};
}

}  // namespace game
