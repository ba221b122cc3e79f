#include <algorithm>
#include <array>
#include <ctime>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/serialization/own_records.h"
#include "config/records/battle_levels.h"
#include "engine/core/text.h"
#include "net/messages/gve.h"
#include "tools/local_server/battles/server_battles.h"
#include "tools/local_server/gve/level_replays.h"
#include "tools/local_server/gve/refusals.h"
#include "tools/local_server/rooms/room_answers.h"

// Replays of earlier battles.
namespace game {

namespace {

constexpr size_t most_players = 4;

struct LevelReplay {
    int32_t level = 0;
    S2C_GVEBattleInfo info;  // shown in lists
    S2C_GVEBattleReport report;
    int64_t edition = 0;  // of the tables: with others it would go another way than it went

    static const tolvi::RecordType Type;
};
RECORD(LevelReplay, level, info, report, edition);

struct LevelReplays {
    std::vector<LevelReplay> battles;  // the latest first

    static const tolvi::RecordType Type;
};
RECORD(LevelReplays, battles);

// Each level has a record for each number of people who can fight there, as a change writes all of one.
std::string RecordFor(int32_t level, size_t people) {
    return engine::Concat("gve_replays.", level, '.', people);
}

// The players without the robots that have filled free seats.
std::vector<S2C_GVEBattlePlayerInfo> PeopleIn(const S2C_ReadyFinishData& battle,
                                              const C2S_SendGVEBattleResult& result) {
    constexpr size_t most_heroes = 20;
    std::vector<S2C_GVEBattlePlayerInfo> people;
    for (const S2C_ReadyFinishPlayerState& one : battle.players) {
        const S2C_RoomPlayerState& player = one.player;
        if (player.session_id <= 0) continue;
        const D2D_BattleEndUsingHeroes* heroes = result.heroes.Find(player.session_id);
        people.push_back({.session_id = player.session_id,
                          .name = player.name,
                          .image = player.image,
                          .level = player.level - 1,  // counts from 0 here
                          .guild_name = player.guild_name,
                          .guild_icon = player.guild_icon,
                          .heroes = heroes ? *heroes : D2D_BattleEndUsingHeroes(),
                          .ornament_map = player.ornament_map,
                          .peerage_info = player.peerage_info});
        std::vector<D2D_BattleEndUsingHero>& used = people.back().heroes.heroes;
        used.resize(std::min(used.size(), most_heroes));
    }
    return people;
}

std::shared_ptr<const LevelReplays> ReplaysOf(const Players& players, int32_t level, size_t people) {
    return players.See(Common<LevelReplays>{RecordFor(level, people)});
}

Messages TellReplays(const Asked& asked, const C2S_GVELevelRecordRank& wanted) {
    std::array<std::vector<S2C_GVEBattleInfo>, most_players> by_count;
    const bool is_level = asked.service.tables.Get<GveBattleConfigVO>().level_info.Has(wanted.level);
    for (size_t people = 1; is_level && people <= most_players; ++people) {
        for (const LevelReplay& battle : ReplaysOf(asked.players, wanted.level, people)->battles) {
            if (battle.edition == asked.service.tables.Edition()) by_count[people - 1].push_back(battle.info);
        }
    }
    auto& [one, two, three, four] = by_count;
    return {Say(S2C_MESSAGE_TYPE::GVE_LEVEL_RECORD_RANK, {.record_1p = std::move(one),
                                                          .record_2p = std::move(two),
                                                          .record_3p = std::move(three),
                                                          .record_4p = std::move(four)})};
}

Messages TellReplay(const Asked& asked, const C2S_GVERecordLoad& wanted) {
    for (const int32_t level : asked.service.tables.Get<GveBattleConfigVO>().level_info.Keys()) {
        for (size_t people = 1; people <= most_players; ++people) {
            for (const LevelReplay& battle : ReplaysOf(asked.players, level, people)->battles) {
                if (battle.info.id == wanted.id)
                    return {Say(S2C_MESSAGE_TYPE::GVE_RECORD_LOAD, battle.report)};
            }
        }
    }
    return {Refuse(S2C_MESSAGE_TYPE::GVE_RECORD_LOAD_ERROR, refused::NoSuchReplay)};
}

constexpr ServerAnswer replay_answers[] = {
    On<C2S_MESSAGE_TYPE::GVE_LEVEL_RECORD_RANK, TellReplays>(),
    On<C2S_MESSAGE_TYPE::GVE_RECORD_LOAD, TellReplay>(),
};

}  // namespace

// Battles with faster enemies aren't saved, as the record can't say so and would play differently.
void KeepReplay(const Asked& asked, const Room& room, const C2S_SendGVEBattleResult& result) {
    constexpr int64_t second = 1000, frames_a_second = 30;
    constexpr size_t most_of_a_kind = 3;                  // by level, and by how many people fought
    constexpr size_t most_bytes = 200'000;                // as each new one writes the others again
    if (!room.players.Is<S2C_ReadyFinishData>()) return;  // it has not begun
    const auto& battle = room.players.Get<S2C_ReadyFinishData>();
    std::vector<S2C_GVEBattlePlayerInfo> people = PeopleIn(battle, result);
    const std::string record = RecordFor(room.level, people.size());
    const Common<LevelReplays> replays{record};
    const auto is_same = [&](const LevelReplay& other) { return other.info.id == room.battle_uid; };
    if (std::ranges::any_of(asked.players.See(replays)->battles, is_same)) return;
    std::vector<D2D_SyncFrameAction> frames = asked.service.rooms.relay.PlayedSince(asked.player, 0).frames;
    const bool is_fast = std::ranges::count(battle.select_speed_up_arr, 1) > 0;
    if (is_fast || battle.players.empty()) return;
    // Replays follow the first player, so they would end when he has left.
    if (LeftAt(frames, battle.players[0].player.session_id)) return;

    const int64_t length = std::max(result.end_frame, 0);
    const int64_t end = int64_t{std::time(nullptr)} * second;
    const int32_t waves = PaceOf<GveBattleConfigVO>(asked.service, room).ToBeat(result.wave_index);
    LevelReplay replay{.level = room.level,
                       .info = {.id = room.battle_uid,
                                .time = end,
                                .battle_count_frame = length,
                                .stage = waves,
                                .is_win = result.is_win,
                                .players = std::move(people)},
                       .edition = asked.service.tables.Edition()};
    replay.report = {
        .replay_data = Packed(S2C_ReplayData{.start_time = end - length * second / frames_a_second,
                                             .battle_count_frame = length,
                                             .reandom_seed = battle.reandom_seed,
                                             .battle_type = static_cast<int32_t>(room.mode),
                                             .battle_speed = battle.battle_spped,
                                             .players = battle.players,
                                             .replay_data = std::move(frames)}),
        .players = battle.sites,
        .is_win = result.is_win,
        .wave_index = result.wave_index};
    if (replay.report.replay_data.data.size() > most_bytes) return;
    asked.players.Change([&](Changes& all) {
        std::vector<LevelReplay>& battles = all.Of(replays).battles;
        battles.insert(battles.begin(), std::move(replay));
        battles.resize(std::min(battles.size(), most_of_a_kind));
    });
}

namespace server_features {
extern const ServerFeature level_replays{.answers = replay_answers};
}

}  // namespace game
