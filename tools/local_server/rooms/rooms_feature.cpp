#include <algorithm>
#include <string>
#include <utility>

#include "config/managers/battles/plain_player.h"
#include "config/managers/lookup.h"
#include "config/records/battle_levels.h"
#include "config/records/robots.h"
#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "net/messages/mgve.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"
#include "net/messages/shared.h"
#include "net/messages/win_or_die.h"
#include "tools/local_server/alchemy/alchemy.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/people.h"
#include "tools/local_server/recharge/orders.h"
#include "tools/local_server/rooms/room_battles.h"

namespace game {

Messages NoRoom() {
    return {Say(S2C_MESSAGE_TYPE::RECREATE_ROOM_ERROR)};
}

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// ---- a room opens, and closes

template <GameMode mode, auto reply, class Wanted = C2S_CreatorRoom>
Messages Open(const Asked& asked, const Wanted& wanted) {
    return {Say(reply, {.room_id = asked.service.rooms.Open(mode, wanted.level, asked.player).id})};
}

template <auto reply>
Messages Quit(const Asked& asked) {
    asked.service.rooms.Close(asked.player);
    return {Say(reply)};
}

S2C_RoomPlayerInfo MemberOf(const Asked& asked) {
    const Player self = asked.Self();
    return {
        .session_id = self.id, .name = self.character.name, .image = self.character.image, .is_ready = true};
}
template <class Info>
Info InfoOf(const Asked& asked, const Room& room) {
    Info info{.room_id = room.id, .room_leader_session_id = asked.player};
    info.sites = {asked.player};
    if constexpr (requires { info.player_state_list; }) info.player_state_list = {MemberOf(asked)};
    if constexpr (requires { info.level; }) info.level = room.level;
    if constexpr (requires { info.mode; }) info.mode = static_cast<int32_t>(room.mode);
    return info;
}
Messages TellRoom(const Asked& asked) {
    const Room* room = asked.service.rooms.Of(asked.player);
    if (!room) return NoRoom();
    switch (room->mode) {
        case GameMode::gve:
            return {Say(answer::ROOM_INFO, InfoOf<S2C_RoomInfo>(asked, *room))};
        case GameMode::endless:
            return {Say(answer::ENDLESS_GVE_ROOM_INFO, InfoOf<S2C_EndlessGVERoomInfo>(asked, *room))};
        case GameMode::mgve:
            return {Say(answer::MGVE_ROOM_INFO, InfoOf<S2C_MGVERoomInfo>(asked, *room))};
        case GameMode::bsyz:
            return {Say(answer::BSYZ_ROOM_INFO, InfoOf<S2C_WinOrDieRoomInfo>(asked, *room))};
        default:
            return {Say(answer::PVP_UPDATE_ROOM_INFO, InfoOf<S2C_PVPRoomInfo>(asked, *room))};
    }
}
Messages OpenDuel(const Asked& asked, const C2S_PVPCreatorRoom& wanted) {
    const auto mode = static_cast<GameMode>(wanted.mode);
    if (mode < GameMode::pvp_1v1 || mode > GameMode::angle_and_demon) return NoRoom();
    asked.service.rooms.Open(mode, 1, asked.player);
    return TellRoom(asked);
}

// ---- its battle begins

S2C_StartBattleInfo StartOf(const Asked& asked, const Room& room) {
    const Rooms& rooms = asked.service.rooms;
    return {.battle_room_id = room.id,
            .ip_address = rooms.ip_address,
            .port = rooms.port,
            .battle_level = room.level};
}
// To each mode in its own words.
Messages TellStart(const Asked& asked, const Room& room) {
    const S2C_StartBattleInfo start = StartOf(asked, room);
    switch (room.mode) {
        case GameMode::gve:
            return {Say(answer::START_BATTLE_INFO, start)};
        case GameMode::endless:
            return {Say(answer::ENDLESS_START_BATTLE_INFO, start)};
        case GameMode::mgve:
            return {Say(answer::MGVE_START_BATTLE_INFO, start)};
        case GameMode::bsyz:
            return {Say(answer::WIN_OR_DIE_START_BATTLE, start)};
        default:
            return {Say(answer::PVP_START_BATTLE_INFO, {.battle_room_id = start.battle_room_id,
                                                        .ip_address = start.ip_address,
                                                        .port = start.port,
                                                        .mode = static_cast<int32_t>(room.mode),
                                                        .random_seed = room.random_seed})};
    }
}
// Each battle of a room has an id and random numbers of its own.
Messages Start(const Asked& asked) {
    Room* room = asked.service.rooms.Of(asked.player);
    if (!room) return NoRoom();
    asked.service.rooms.relay.Leave(asked.player);
    room->battle_uid = BeginBattle(asked, room->mode == GameMode::gve ? room->level : 0);
    room->is_won = false;
    room->random_seed = asked.service.rooms.NextSeed();
    return TellStart(asked, *room);
}
// For who comes back while it goes on.
Messages StartAgain(const Asked& asked) {
    const Room* room = asked.service.rooms.Of(asked.player);
    if (!room || !asked.service.rooms.relay.Plays(asked.player))
        return {Say(answer::DO_NOT_NEED_RECONNCET_BATTLE)};
    return TellStart(asked, *room);
}

// ---- its players

S2C_RoomPlayerState BattlePlayerOf(const Asked& asked, const Room& room) {
    const Player self = asked.Self();
    const auto& character = self.character;
    S2C_RoomPlayerState player = PlainPlayer(self.id, character.name, character.image, character.level);
    player.is_leader = true;
    player.room_id = room.id;
    player.equip_combine_list = FormulasOf(asked);
    player.formation_info.formation_info = FormationsOf(asked);
    for (const auto& [id, hero] : self.heroes.gve_card_package) {
        player.gve_hero_list[id] = {.id = id, .level = hero.level, .quality = hero.quality};
        player.total_quality += hero.quality;
    }
    return player;
}

// Who takes the seats that are left.
S2C_RoomPlayerState RobotOf(const Asked& asked, int32_t level) {
    const auto& face = People()[static_cast<size_t>(level)].player.character;
    const auto& robots = asked.service.tables.Get<RobotConfigVO>();
    S2C_RoomPlayerState robot =
        PlainRobot(-level, face.name, level, robots.gve_bot_config.Find(level), robots.basic_cards);
    robot.image = face.image;
    robot.level = face.level;
    return robot;
}

int32_t SeatsOf(const Asked& asked, const Room& room) {
    if (room.mode != GameMode::gve) return 1;
    const GveBattleVO* level = asked.service.tables.Get<GveBattleConfigVO>().level_info.Find(room.level);
    return std::max(FieldOf(level, &GveBattleVO::sub_scene_count), 1);
}

}  // namespace

S2C_ReadyFinishData ReadyOf(const Asked& asked, const Room& room) {
    Rooms& rooms = asked.service.rooms;
    S2C_FrameSupplement played = rooms.relay.Join(room.id, asked.player, asked.connection);
    PlayCards(asked);
    S2C_ReadyFinishData ready{.reandom_seed = room.random_seed,
                              .battle_level = room.level,
                              .battle_spped = rooms.relay.speed,
                              .players = {{BattlePlayerOf(asked, room)}},
                              .all_frame = std::move(played.frames),
                              .current_frame = played.current_frame,
                              .gacha_num = 3,
                              .select_speed_up_arr = {0, 0}};
    for (int32_t seat = 1; seat < SeatsOf(asked, room); ++seat)
        ready.players.push_back({RobotOf(asked, seat)});
    for (const S2C_ReadyFinishPlayerState& player : ready.players) {
        ready.sites.push_back(player.player.session_id);
        for (const int32_t hero : player.player.gve_hero_list.Keys()) {
            if (!Has(ready.season_heroes, hero)) ready.season_heroes.push_back(hero);
        }
    }
    return ready;
}

namespace {

// The same, as other modes tell it.
S2C_ReadyFinishData Together(const Asked&, S2C_ReadyFinishData ready) {
    return ready;
}
S2C_EndlessGVEReadyFinishData Endless(const Asked& asked, S2C_ReadyFinishData ready) {
    const S2C_EGVEAlchemyInfo own = AlchemyOf(asked);
    tolvi::OrderedMap<int32_t, S2C_AlchemyBattleInfo> alchemy;
    alchemy[asked.player] = {.level = own.alchemy_level, .id_to_times = own.alchemy_map};
    return {.random_seed = ready.reandom_seed,
            .battle_level = ready.battle_level,
            .battle_speed = ready.battle_spped,
            .players = std::move(ready.players),
            .all_frame = std::move(ready.all_frame),
            .current_frame = ready.current_frame,
            .gacha_num = ready.gacha_num,
            .sites = std::move(ready.sites),
            .season_heroes = std::move(ready.season_heroes),
            .alchemy_infos = std::move(alchemy),
            .select_speed_up_arr = std::move(ready.select_speed_up_arr)};
}
S2C_WinOrDieReadyFinishData Besieged(const Asked&, S2C_ReadyFinishData ready) {
    const S2C_RoomPlayerState& player = ready.players[0].player;
    return {.reandom_seed = ready.reandom_seed,
            .battle_level = ready.battle_level,
            .players = {{.session_id = player.session_id,
                         .name = player.name,
                         .image = player.image,
                         .level = player.level,
                         .guild_name = player.guild_name,
                         .guild_icon = player.guild_icon,
                         .room_id = player.room_id,
                         .gve_hero_list = player.gve_hero_list}},
            .all_frame = std::move(ready.all_frame),
            .current_frame = ready.current_frame,
            .sites = std::move(ready.sites),
            .season_heroes = std::move(ready.season_heroes)};
}

template <auto reply, auto as>
Messages Ready(const Asked& asked) {
    const Room* room = asked.service.rooms.Of(asked.player);
    return room ? Messages{Say(reply, Packed(as(asked, ReadyOf(asked, *room))))} : NoRoom();
}

// ---- its frames

Messages TakeCommand(const Asked& asked, const C2S_SyncAction& sent) {
    asked.service.rooms.relay.Take(asked.player, sent.action.cmds);
    return {};
}
Messages TellMissingFrames(const Asked& asked, const C2S_FrameSupplement& missing) {
    return {Say(answer::BATTLE_FRAME_SUPPLEMENT,
                Packed(asked.service.rooms.relay.PlayedSince(asked.player, missing.start_frame)))};
}
// With robots alone nobody can disagree.
Messages TakeChecks(const Asked& asked) {
    asked.service.rooms.relay.TakeChecks(asked.player);
    return {};
}

// ---- its end

}  // namespace

Messages Finish(const Asked& asked, bool is_won, int32_t wave_index) {
    asked.service.rooms.relay.Leave(asked.player);
    if (Room* room = asked.service.rooms.Of(asked.player)) {
        room->is_won = is_won;
        room->wave_index = wave_index;
    }
    return {Say(answer::BATTLE_FINISH_REPLY)};
}

namespace {

template <class Result>
Messages TakeResult(const Asked& asked) {
    const Payload& told = asked.message.data;
    if (!told.Is<Result>()) return Finish(asked, false, 0);
    return Finish(asked, told.Get<Result>().is_win, told.Get<Result>().wave_index);
}
// A battle that is told of twice counts once.
Messages TakeEndless(const Asked& asked, const C2S_SendEndlessGVEBattleResult& result) {
    const C2S_IntMap* pieces = result.alchemy_obtain_infos.Find(asked.player);
    if (pieces && asked.service.rooms.relay.Plays(asked.player)) LearnAlchemy(asked, pieces->map);
    return Finish(asked, result.is_win, result.wave_index);
}
Messages TakeFlight(const Asked& asked) {
    return Finish(asked, false, 0);
}

// What all results say.
template <class Result>
Result ResultOf(const Asked& asked, const Room& room, S2C_GVEBattleResult& report) {
    Result result;
    result.room_uuid = room.battle_uid;
    result.game_params = report.game_params;
    if constexpr (requires { result.users_reward; }) result.users_reward = std::move(report.users_reward);
    if constexpr (requires { result.exp; }) result.exp = report.exp;
    if constexpr (requires { result.wave_index; }) {
        result.is_win = report.is_win;
        result.wave_index = room.wave_index;
        result.level = room.level;
        result.players = {asked.player};
        for (int32_t seat = 1; seat < SeatsOf(asked, room); ++seat) result.players.push_back(-seat);
    }
    return result;
}
template <auto reply, class Result>
Messages TellResult(const Asked& asked) {
    const Room* room = asked.service.rooms.Of(asked.player);
    if (!room) return NoRoom();
    Settled settled = Settle(asked, room->battle_uid, room->is_won, room_prize);
    S2C_GVEBattleResult report = ReportOf(asked, settled, room->battle_uid, room->wave_index);
    settled.messages.push_back(Say(reply, ResultOf<Result>(asked, *room, report)));
    return settled.messages;
}

constexpr ServerAnswer answers[] = {
    On<ask::CREATOR_ROOM, Open<GameMode::gve, answer::CREATOR_ROOM>>(),
    On<ask::ENDLESS_GVE_CREATE_ROOM, Open<GameMode::endless, answer::ENDLESS_GVE_CREATE_ROOM>>(),
    On<ask::MGVE_CREATE_ROOM, Open<GameMode::mgve, answer::MGVE_CREATE_ROOM_FINISH>>(),
    On<ask::BSYZ_CREATE_ROOM, Open<GameMode::bsyz, answer::BSYZ_CREATE_ROOM, C2S_WinOrDieCreateRoom>>(),
    On<ask::PVP_CREATOR_ROOM, OpenDuel>(),
    On<ask::OBTAIN_ROOM_INFO, TellRoom>(),
    On<ask::QUIT_ROOM, Quit<answer::QUIT_ROOM_FINISH>>(),
    On<ask::ENDLESS_GVE_QUIT_ROOM, Quit<answer::ENDLESS_GVE_QUIT_ROOM_FINISH>>(),
    On<ask::MGVE_QUIT_ROOM, Quit<answer::MGVE_QUIT_ROOM_FINISH>>(),
    On<ask::BSYZ_QUIT_ROOM, Quit<answer::BSYZ_QUIT_ROOM>>(),
    On<ask::PVP_QUIT_ROOM, Quit<answer::PVP_QUIT_ROOM_FINISH>>(),

    On<ask::START_BATTLE, Start>(),
    On<ask::ENDLESS_START_BATTLE, Start>(),
    On<ask::MGVE_START_BATTLE, Start>(),
    On<ask::WIN_OR_DIE_START_BATTLE, Start>(),
    On<ask::PVP_START_MATCHING, Start>(),
    On<ask::IS_NEED_RECONNECT_BATTLE, StartAgain>(),

    On<ask::READY_FINISH, Ready<answer::READY_FINISH, Together>>(),
    On<ask::ENDLESS_READY_FINISH, Ready<answer::ENDLESS_READY_FINISH, Endless>>(),
    On<ask::MGVE_READY_FINISH, Ready<answer::MGVE_READY_FINISH, Together>>(),
    On<ask::WIN_OR_DIE_READY_FINISH_DATA, Ready<answer::WIN_OR_DIE_READY_FINISH_DATA, Besieged>>(),

    On<ask::SYNC_PLAYER_ACTION, TakeCommand>(),
    On<ask::BATTLE_FRAME_SUPPLEMENT, TellMissingFrames>(),
    On<ask::FRAME_VERIFY, TakeChecks>(),

    On<ask::BATTLE_RESULT, TakeResult<C2S_SendGVEBattleResult>>(),
    On<ask::QUIT_GAME, TakeFlight>(),
    On<ask::ENDLESS_GVE_BATTLE_RESULT, TakeEndless>(),
    On<ask::ENDLESS_QUIT_BATTLE, TakeFlight>(),
    On<ask::MGVE_BATTLE_RESULT, TakeResult<C2S_SendGVEBattleResult>>(),
    On<ask::MGVE_QUIT_BATTLE, TakeFlight>(),
    On<ask::WIN_OR_DIE_BATTLE_RESULT, TakeResult<C2S_WinOrDieBattleResult>>(),

    On<ask::GET_BATTLE_RESULT, TellResult<answer::GET_BATTLE_RESULT, S2C_GVEBattleResult>>(),
    On<ask::ENDLESS_GVE_BATTLE_REPORT,
       TellResult<answer::ENDLESS_GVE_BATTLE_REPORT, S2C_EndlessGVEBattleReport>>(),
    On<ask::MGVE_GET_BATTLE_RESULT, TellResult<answer::MGVE_GET_BATTLE_RESULT, S2C_MGVEBattleResult>>(),
    On<ask::WIN_OR_DIE_BATTLE_REPORT,
       TellResult<answer::WIN_OR_DIE_BATTLE_REPORT, S2C_WinOrDieBattleResult>>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature rooms{.answers = answers};
}

}  // namespace game
