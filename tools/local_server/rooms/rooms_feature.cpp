#include <algorithm>
#include <string>
#include <utility>

#include "base/serialization/byte_buf.h"
#include "base/utils.h"
#include "config/managers/battles/plain_player.h"
#include "config/managers/lookup.h"
#include "config/records/battle_levels.h"
#include "config/records/mode_campaigns.h"
#include "config/records/robots.h"
#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "net/messages/mgve.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"
#include "net/messages/shared.h"
#include "net/messages/win_or_die.h"
#include "tools/local_server/alchemy/alchemy.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/people.h"
#include "tools/local_server/recharge/orders.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t silver = 0;
constexpr int32_t first_duellist = 1'000'000'000;  // no unit of a battle has such an id
constexpr Prize victory{.experience = 60, .silver = 200};

Messages NoRoom() {
    return {Say(answer::RECREATE_ROOM_ERROR)};
}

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
    asked.service.rooms.Open(static_cast<GameMode>(wanted.mode), 1, asked.player);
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

template <class Record>
S2C_GzipCompressedData Packed(const Record& record) {
    tolvi::ByteBuf bytes(record.bit_length());
    record.write(bytes);
    const engine::Bytes content = bytes.GetSafeBytes();
    return {.length = static_cast<int32_t>(content.size()), .data = tolvi::Utils::ByteArrayToGZip(content)};
}

template <auto reply, auto as>
Messages Ready(const Asked& asked) {
    const Room* room = asked.service.rooms.Of(asked.player);
    return room ? Messages{Say(reply, Packed(as(asked, ReadyOf(asked, *room))))} : NoRoom();
}

// ---- who duels

struct Ladder {
    S2C_PVPRankLevelInfo rank{.rank_level = 0, .rank_star = 1};
    int32_t points = 0;  // towards the next star
    int32_t in_a_row = 0;

    static const tolvi::RecordType Type;
};
const tolvi::RecordType Ladder::Type = [] {
    static constexpr tolvi::Field fields[] = {
        {"rank", offsetof(Ladder, rank), tolvi::value_type<S2C_PVPRankLevelInfo>},
        {"points", offsetof(Ladder, points), tolvi::value_type<int32_t>},
        {"in_a_row", offsetof(Ladder, in_a_row), tolvi::value_type<int32_t>},
    };
    return tolvi::MakeRecordType<Ladder>("Ladder", fields);
}();
constexpr Kept<Ladder> ladders{"ladder"};

// Robots fill both sides. Those of the player have the first seats.
int32_t SeatsOfDuel(const Room& room) {
    return room.mode == GameMode::pvp_nvn ? 4 : 2;
}
int32_t DuellistOf(const Asked& asked, int32_t seat) {
    return seat == 0 ? asked.player : first_duellist + seat - 1;
}

// Against robots with the same heroes. Those of a higher rank are quicker.
Messages ReadyDuel(const Asked& asked) {
    constexpr int32_t quickest = 5;
    const Room* room = asked.service.rooms.Of(asked.player);
    if (!room) return NoRoom();
    S2C_ReadyFinishData ready = ReadyOf(asked, *room);
    const S2C_PVPReadyFinishPlayerState self = PlainDuellist(ready.players[0].player);
    S2C_PVPReadyFinishData duel{.random_seed = room->random_seed,
                                .players = {self},
                                .all_frame = std::move(ready.all_frame),
                                .current_frame = ready.current_frame,
                                .mode = static_cast<int32_t>(room->mode),
                                .room_uuid = room->battle_uid,
                                .gacha_num = ready.gacha_num,
                                .is_rank = room->mode == GameMode::pvp_1v1_rank,
                                .sites = {self.session_id},
                                .season_heroes = std::move(ready.season_heroes)};
    const int32_t rank = duel.is_rank ? asked.players.Find(asked.player, ladders).rank.rank_level : 0;
    const int32_t seats = SeatsOfDuel(*room);
    for (int32_t seat = 1; seat < seats; ++seat) {
        const Player& face = People()[static_cast<size_t>(seat + 1)].player;
        S2C_PVPReadyFinishPlayerState& robot = duel.players.emplace_back(self);
        robot.session_id = DuellistOf(asked, seat);
        robot.name = face.character.name;
        robot.image = face.character.image;
        robot.is_blue_team = seat < seats / 2;
        robot.is_leader = false;
        robot.robot_level = std::min(1 + rank, quickest);
        duel.sites.push_back(robot.session_id);
    }
    return {Say(answer::PVP_READY_FINISH, Packed(duel))};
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

Messages Finish(const Asked& asked, bool is_won, int32_t wave_index) {
    asked.service.rooms.relay.Leave(asked.player);
    if (Room* room = asked.service.rooms.Of(asked.player)) {
        room->is_won = is_won;
        room->wave_index = wave_index;
    }
    return {Say(answer::BATTLE_FINISH_REPLY)};
}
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
    Settled settled = Settle(asked, room->battle_uid, room->is_won, victory);
    S2C_GVEBattleResult report = ReportOf(asked, settled, room->battle_uid, room->wave_index);
    settled.messages.push_back(Say(reply, ResultOf<Result>(asked, *room, report)));
    return settled.messages;
}

// ---- the ranks that duels lead to

// A full bar is a star, for which there is something, and enough of them lead to the next rank. Nobody falls
// below his star.
Messages Climb(const Asked& asked, bool is_won, S2C_PVPBattleResult& duel) {
    enum Reason : int32_t { victory = 1, victories_in_a_row = 2, defeat = 3 };
    constexpr int32_t for_victory = 24, for_row = 6, for_defeat = -12, least_row = 3;
    const S2C_UserResourcesVO for_star{.type = silver, .count = 300};
    const auto& ranks = asked.service.tables.Get<PVPLevelCampaignConfigVO>().pvp2_rank;
    Messages messages;
    asked.players.Change(asked.player, ladders, [&](Ladder& ladder, Player& player) {
        duel.pre_rank_level_info = ladder.rank;
        duel.pre_protect_point = ladder.points;
        ladder.in_a_row = is_won ? ladder.in_a_row + 1 : 0;
        duel.protect_point_add_types[is_won ? victory : defeat] = is_won ? for_victory : for_defeat;
        if (ladder.in_a_row >= least_row) duel.protect_point_add_types[victories_in_a_row] = for_row;
        for (const auto& [reason, points] : duel.protect_point_add_types) ladder.points += points;
        ladder.points = std::max(ladder.points, 0);
        const PvpRankV2* rank = RowAt(ranks, ladder.rank.rank_level);
        if (rank && ladder.points >= rank->win_max) {
            ladder.points = 0;
            ++ladder.rank.rank_star;
            duel.users_reward = {{.session_id = asked.player, .rank_point_resource = {for_star}}};
            messages = Players::Give(player, duel.users_reward[0].rank_point_resource, {});
            if (rank->rank_star > 0 && ladder.rank.rank_star > rank->rank_star)
                ladder.rank = {.rank_level = ladder.rank.rank_level + 1, .rank_star = 1};
        }
        duel.rank_level_info = ladder.rank;
        duel.protect_point = ladder.points;
        duel.keep_win_count = ladder.in_a_row;
    });
    return messages;
}

Messages TakeDuel(const Asked& asked, const C2S_PVPBattleStatistics& result) {
    Room* room = asked.service.rooms.Of(asked.player);
    Messages messages;
    // A battle that is told of twice counts once.
    if (room && asked.service.rooms.relay.Plays(asked.player)) {
        room->duel = {.is_rank = room->mode == GameMode::pvp_1v1_rank};
        if (room->duel.is_rank) messages = Climb(asked, result.is_blue_win_team, room->duel);
    }
    const Messages finished = Finish(asked, result.is_blue_win_team, 0);
    messages.insert(messages.end(), finished.begin(), finished.end());
    return messages;
}
Messages TellDuel(const Asked& asked) {
    const Room* room = asked.service.rooms.Of(asked.player);
    if (!room) return NoRoom();
    Settled settled = Settle(asked, room->battle_uid, room->is_won, victory);
    S2C_GVEBattleResult report = ReportOf(asked, settled, room->battle_uid, 0);
    S2C_PVPBattleResult result = room->duel;
    result.is_blue_team_win = room->is_won;
    const int32_t seats = SeatsOfDuel(*room);
    for (int32_t seat = 0; seat < seats; ++seat) {
        (seat < seats / 2 ? result.blue_players : result.red_players).push_back(DuellistOf(asked, seat));
    }
    result.mode = static_cast<int32_t>(room->mode);
    result.room_uuid = room->battle_uid;
    if (result.users_reward.empty()) result.users_reward.emplace_back();
    S2C_UserReward& reward = result.users_reward[0];
    reward.session_id = asked.player;
    reward.resources = settled.goods.resources;
    result.game_params = std::move(report.game_params);
    settled.messages.push_back(Say(answer::PVP_BATTLE_RESULT, result));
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
    On<ask::PVP_READY_FINISH, ReadyDuel>(),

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
    On<ask::PVP_BATTLE_RESULT, TakeDuel>(),

    On<ask::GET_BATTLE_RESULT, TellResult<answer::GET_BATTLE_RESULT, S2C_GVEBattleResult>>(),
    On<ask::ENDLESS_GVE_BATTLE_REPORT,
       TellResult<answer::ENDLESS_GVE_BATTLE_REPORT, S2C_EndlessGVEBattleReport>>(),
    On<ask::MGVE_GET_BATTLE_RESULT, TellResult<answer::MGVE_GET_BATTLE_RESULT, S2C_MGVEBattleResult>>(),
    On<ask::WIN_OR_DIE_BATTLE_REPORT,
       TellResult<answer::WIN_OR_DIE_BATTLE_REPORT, S2C_WinOrDieBattleResult>>(),
    On<ask::PVP_GET_BATTLE_RESULT, TellDuel>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature rooms{.answers = answers};
}

}  // namespace game
