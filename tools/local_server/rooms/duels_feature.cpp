#include <algorithm>
#include <utility>

#include "base/serialization/record_fields.h"
#include "config/managers/battles/plain_player.h"
#include "config/managers/lookup.h"
#include "config/records/mode_campaigns.h"
#include "net/messages/pvp.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/people.h"
#include "tools/local_server/rooms/room_battles.h"

namespace game {

namespace {

namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t silver = 0;
constexpr int32_t first_duellist = 1'000'000'000;  // no unit of a battle has such an id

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
    Settled settled = Settle(asked, room->battle_uid, room->is_won, room_prize);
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

using namespace C2S_MESSAGE_TYPE;
constexpr ServerAnswer answers[] = {
    On<PVP_READY_FINISH, ReadyDuel>(),
    On<PVP_BATTLE_RESULT, TakeDuel>(),
    On<PVP_GET_BATTLE_RESULT, TellDuel>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature duels{.answers = answers};
}

}  // namespace game
