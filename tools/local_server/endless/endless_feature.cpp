#include <utility>

#include "config/records/battle_levels.h"
#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "tools/local_server/alchemy/alchemy.h"
#include "tools/local_server/endless/abyss.h"
#include "tools/local_server/heroes/battle_setup.h"
#include "tools/local_server/rooms/invitations.h"
#include "tools/local_server/rooms/room_answers.h"

// Battles without an end, from which players bring alchemy home.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

Payload PlayersOfEndless(GameService& service, const Room& room) {
    S2C_ReadyFinishData all = PlayersOf(service, room, Fill::Nobody);
    tolvi::OrderedMap<int32_t, S2C_AlchemyBattleInfo> alchemy;
    for (const int32_t player : all.sites) {
        const S2C_EGVEAlchemyInfo own = AlchemyOf(service.For(player));
        alchemy[player] = {.level = own.alchemy_level, .id_to_times = own.alchemy_map};
    }
    return S2C_EndlessGVEReadyFinishData{.random_seed = all.reandom_seed,
                                         .battle_level = all.battle_level,
                                         .battle_speed = all.battle_spped,
                                         .players = std::move(all.players),
                                         .gacha_num = all.gacha_num,
                                         .sites = std::move(all.sites),
                                         .season_heroes = std::move(all.season_heroes),
                                         .alchemy_infos = std::move(alchemy),
                                         .select_speed_up_arr = std::move(all.select_speed_up_arr)};
}

constexpr RoomKind endless{
    .seats = SeatsOf<EndlessBattleConfigVO>,
    .info = TellRoom<answer::ENDLESS_GVE_ROOM_INFO, S2C_EndlessGVERoomInfo>,
    .start = TellStart<answer::ENDLESS_START_BATTLE_INFO>,
    .players = PlayersOfEndless,
    .tell_players = TellPlayers<answer::ENDLESS_READY_FINISH, S2C_EndlessGVEReadyFinishData>,
    .settle = SettleAbyss,
    .has_cards = true,
};

// A battle that is told of twice counts once.
Messages TakeEndless(const Asked& asked, const C2S_SendEndlessGVEBattleResult& result) {
    RoomService& rooms = asked.service.rooms;
    const C2S_IntMap* pieces = result.alchemy_obtain_infos.Find(asked.player);
    if (pieces && rooms.relay.Plays(asked.player) && rooms.Of(asked.player)->kind == &endless)
        LearnAlchemy(asked, pieces->map);
    return FinishBattle(asked, result.is_win, result.wave_index);
}

Messages PreparePractice(const Asked& asked) {
    const BattleSetup setup = BattleSetup::Of(asked, GameMode::endless);
    S2C_EndlessCarryDataInfo start{.total_quality = setup.total_quality,
                                   .hero_soul_unblock = true,
                                   .triggers = setup.triggers,
                                   .endless_talent_skill = setup.talents,
                                   .equip_combine_info = setup.formulas,
                                   .hero_soul_map = setup.souls};
    for (const BattleSetup::Hero& hero : setup.heroes)
        start.gve_hero_list[hero.id] = {.id = hero.id, .level = hero.level, .quality = hero.quality};
    return {Say(answer::ENDLESS_START_MQ_CHECK, start)};
}

constexpr ServerAnswer answers[] = {
    On<ask::ENDLESS_START_MQ_CHECK, PreparePractice>(),
    On<ask::ENDLESS_GVE_CREATE_ROOM, OpenRoom<endless, GameMode::endless, answer::ENDLESS_GVE_CREATE_ROOM,
                                              answer::ENDLESS_GVE_CREATE_ROOM_ERROR>>(),
    On<ask::ENDLESS_GVE_JOIN_ROOM,
       JoinRoom<endless, answer::ENDLESS_GVE_JOIN_ROOM_FINISH, answer::ENDLESS_GVE_JOIN_ROOM_ERROR>>(),
    On<ask::ENDLESS_GVE_INVITE_FRIEND_JOIN_ROOM,
       InviteToRoom<answer::ENDLESS_GVE_INVITE_FRIEND_JOIN_ROOM, S2C_EndlessGVEInviteFriendJoinRoom>>(),
    On<ask::ENDLESS_GVE_KICK_PLAYER, KickFromRoom<answer::ENDLESS_GVE_PLAYER_BE_KICKED>>(),
    On<ask::ENDLESS_GVE_QUIT_ROOM, LeaveRoom<answer::ENDLESS_GVE_QUIT_ROOM_FINISH>>(),
    On<ask::ENDLESS_START_BATTLE, StartRoom>(),
    On<ask::ENDLESS_READY_FINISH, EnterBattle>(),
    On<ask::ENDLESS_GVE_BATTLE_RESULT, TakeEndless>(),
    On<ask::ENDLESS_QUIT_BATTLE, QuitRoomAndBattle>(),
    On<ask::ENDLESS_GVE_BATTLE_REPORT,
       TellResult<answer::ENDLESS_GVE_BATTLE_REPORT, S2C_EndlessGVEBattleReport,
                  S2C_EndlessGVEReadyFinishData>>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature endless{.answers = answers};
}

}  // namespace game
