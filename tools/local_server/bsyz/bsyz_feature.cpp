#include <utility>

#include "config/records/battle_levels.h"
#include "net/messages/battle.h"
#include "net/messages/win_or_die.h"
#include "tools/local_server/rooms/invitations.h"

// Sieges, in which every hero counts once.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

Payload PlayersOfSiege(GameService& service, const Room& room) {
    S2C_ReadyFinishData all = PlayersOf(service, room, Fill::Nobody);
    S2C_WinOrDieReadyFinishData siege{.reandom_seed = all.reandom_seed,
                                      .battle_level = all.battle_level,
                                      .sites = std::move(all.sites),
                                      .season_heroes = std::move(all.season_heroes)};
    for (const S2C_ReadyFinishPlayerState& one : all.players) {
        const S2C_RoomPlayerState& player = one.player;
        siege.players.push_back({.session_id = player.session_id,
                                 .name = player.name,
                                 .image = player.image,
                                 .level = player.level,
                                 .guild_name = player.guild_name,
                                 .guild_icon = player.guild_icon,
                                 .room_id = player.room_id,
                                 .gve_hero_list = player.gve_hero_list});
    }
    return siege;
}

constexpr RoomKind bsyz{
    .seats = SeatsOf<BSYZBattleConfigVO>,
    .info = TellRoom<answer::BSYZ_ROOM_INFO, S2C_WinOrDieRoomInfo>,
    .start = TellStart<answer::WIN_OR_DIE_START_BATTLE>,
    .players = PlayersOfSiege,
    .tell_players = TellPlayers<answer::WIN_OR_DIE_READY_FINISH_DATA, S2C_WinOrDieReadyFinishData>,
};

constexpr ServerAnswer answers[] = {
    On<ask::BSYZ_CREATE_ROOM, OpenRoom<bsyz, GameMode::bsyz, answer::BSYZ_CREATE_ROOM,
                                       answer::BSYZ_CREATE_ROOM_ERROR, C2S_WinOrDieCreateRoom>>(),
    On<ask::BSYZ_JOIN_ROOM,
       JoinRoom<bsyz, answer::BSYZ_JOIN_ROOM, answer::BSYZ_JOIN_ROOM_ERROR, C2S_WinOrDieJoinRoom>>(),
    On<ask::BSYZ_INVITE, InviteToRoom<answer::BSYZ_INVITE, S2C_WinOrDieInviteInfo>>(),
    On<ask::BSYZ_KICK_PLAYER, KickFromRoom<answer::BSYZ_PLAYER_BE_KICKED>>(),
    On<ask::BSYZ_QUIT_ROOM, LeaveRoom<answer::BSYZ_QUIT_ROOM>>(),
    On<ask::WIN_OR_DIE_START_BATTLE, StartRoom>(),
    On<ask::WIN_OR_DIE_READY_FINISH_DATA, EnterBattle>(),
    On<ask::WIN_OR_DIE_BATTLE_RESULT, TakeResult<C2S_WinOrDieBattleResult>>(),
    On<ask::WIN_OR_DIE_BATTLE_REPORT,
       TellResult<answer::WIN_OR_DIE_BATTLE_REPORT, S2C_WinOrDieBattleResult, S2C_WinOrDieReadyFinishData>>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature bsyz{.answers = answers};
}

}  // namespace game
