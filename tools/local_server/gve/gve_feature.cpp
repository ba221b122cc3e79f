#include <algorithm>

#include "config/records/battle_levels.h"
#include "config/records/campaign.h"
#include "net/messages/battle.h"
#include "net/messages/rooms.h"
#include "tools/local_server/rooms/room_answers.h"

// Levels that players fight side by side. Robots take the seats that are left.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// As the client shows them.
int32_t Seats(const GameService& service, GameMode mode, int32_t id) {
    const int32_t fields = SeatsOf<GveBattleConfigVO>(service, mode, id);
    const auto& levels = service.tables.Get<LevelCampaignConfigVO>().level_info;
    const auto level = std::ranges::find(levels, id, &LevelInfo::level);
    return fields > 0 && level != levels.end() ? level->room_player_num : fields;
}

constexpr RoomKind gve{
    .seats = Seats,
    .info = TellRoom<answer::ROOM_INFO, S2C_RoomInfo>,
    .start = TellStart<answer::START_BATTLE_INFO>,
    .players = [](GameService& service, const Room& room) -> Payload {
        return PlayersOf(service, room, Fill::Robots);
    },
    .tell_players = TellPlayers<answer::READY_FINISH, S2C_ReadyFinishData>,
    .opens_next_level = true,
    .has_cards = true,
    .has_first_hero = true,
};

constexpr ServerAnswer answers[] = {
    On<ask::CREATOR_ROOM, OpenRoom<gve, GameMode::gve, answer::CREATOR_ROOM, answer::CREATOR_ROOM_ERROR>>(),
    On<ask::JOIN_ROOM, JoinRoom<gve, answer::JOIN_ROOM_FINISH, answer::JOIN_ROOM_FAILED>>(),
    On<ask::GET_ROOM_LIST, ListRooms<gve, answer::GET_ROOM_LIST>>(),
    On<ask::FIND_ROOM, FindRoom<gve, answer::GET_ROOM_LIST, answer::GVE_JOIN_ROOM_ERROR>>(),
    On<ask::QUICK_JOIN_ROOM, JoinAnyRoom<gve, answer::ROOM_INFO_ERROR>>(),
    On<ask::KICK_PLAYER, KickFromRoom<answer::PLAYER_BE_KICKED>>(),
    On<ask::QUIT_ROOM, LeaveRoom<answer::QUIT_ROOM_FINISH>>(),
    On<ask::START_BATTLE, StartRoom>(),
    On<ask::READY_FINISH, EnterBattle>(),
    On<ask::BATTLE_RESULT, TakeResult<C2S_SendGVEBattleResult>>(),
    On<ask::QUIT_GAME, LeaveBattle>(),
    On<ask::GET_BATTLE_RESULT,
       TellResult<answer::GET_BATTLE_RESULT, S2C_GVEBattleResult, S2C_ReadyFinishData>>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature gve{.answers = answers};
}

}  // namespace game
