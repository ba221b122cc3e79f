#include "tools/local_server/ranks/best_runs.h"

#include <algorithm>
#include <ctime>
#include <optional>
#include <tuple>
#include <utility>

#include "base/serialization/own_records.h"
#include "config/managers/lookup.h"
#include "config/records/endless.h"
#include "net/messages/battle_records.h"
#include "net/messages/endless_records.h"
#include "net/messages/gve.h"
#include "tools/local_server/battles/run_proofs.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/ornaments/ornaments.h"
#include "tools/local_server/people.h"
#include "tools/local_server/ranks/boards.h"
#include "tools/local_server/rooms/rooms.h"
#include "tools/local_server/social/social.h"

namespace game {

using Run = S2C_GVERankPlayerInfo;

RECORD(BestRun, mode, is_alone, key, run);
RECORD(BestRuns, runs);

namespace {

engine::BigInt OwnDamage(const Run& run) {
    const auto own =
        std::ranges::find(run.player_arr, run.session_id, &S2C_GVERankPlayerRoomInfo::session_id);
    return own == run.player_arr.end() ? engine::BigInt() : own->damage;
}

}  // namespace

// Mates have taken equally long, so that their damage decides.
bool IsBetter(const Run& run, const Run& other) {
    return std::tuple(run.gve_level, run.is_win, run.wave_index, other.waste_time, OwnDamage(run)) >
           std::tuple(other.gve_level, other.is_win, other.wave_index, run.waste_time, OwnDamage(other));
}

namespace {

template <class Result>
Run RunOf(const Room& room, const Result& result) {
    constexpr int64_t frames = 30;  // a second
    Run run{.gve_level = room.level,
            .wave_index = result.wave_index,
            .waste_time = int64_t{result.end_frame} * 1000 / frames,
            .result_time = int64_t{std::time(nullptr)} * 1000,
            .is_win = result.is_win,
            .select_speed_up_arr = room.speed_up};
    for (const auto& [player, statistics] : result.statistics) {
        if (room.Find(player))
            run.player_arr.push_back({.session_id = player, .damage = statistics.final_damage});
    }
    return run;
}

// Fills in what lists show of a player.
template <class Info>
void Show(const Player& player, Info& info) {
    info.session_id = player.id;
    info.name = player.character.name;
    info.image = player.character.image;
    info.server_id = this_server;
    info.gender = player.character.gender;
    info.level = player.character.level;
    info.ornament_map = WornBy(player);
    info.peerage_info = player.ShownPeerage();
}

// Fills in all players of the battle. Robots have no account, and are left out.
void ShowAll(const Players& players, const Player& owner, Run& run) {
    Show(owner, run);
    std::erase_if(run.player_arr, [&](S2C_GVERankPlayerRoomInfo& member) {
        const FoundPlayer player = players.Find(member.session_id);
        if (player) Show(*player, member);
        return !player;
    });
}

// Whoever reports the result first sees his mates beside him, too: theirs is still on its way.
void AddMates(const Players& players, const Run& run, int32_t player, std::vector<Run>& runs) {
    for (const S2C_GVERankPlayerRoomInfo& member : run.player_arr) {
        const FoundPlayer mate = players.Find(member.session_id);
        if (!mate || mate->id == player) continue;
        Run same = run;
        ShowAll(players, *mate, same);
        const auto known = std::ranges::find(runs, mate->id, &Run::session_id);
        if (known == runs.end()) {
            runs.push_back(std::move(same));
        } else if (IsBetter(same, *known)) {
            *known = std::move(same);
        }
    }
    std::ranges::stable_sort(runs, IsBetter);
}

// The made-up result of a sample player. Better ones have won later levels, and in less time; the abyss can't
// be won.
Run SampleRun(size_t place, GameMode mode, int32_t level, WithWhom company) {
    constexpr int32_t last_wave = 13, deepest = 84, last_level = 10;
    const bool is_alone = company == WithWhom::Alone;
    // Two who fight together have come equally far.
    const auto number = static_cast<int32_t>(is_alone ? place : place - place % 2);
    const bool is_endless = mode == GameMode::endless;
    Run run{.gve_level = level == every_level ? last_level - number / 2 : level,
            .wave_index = is_endless ? deepest - 5 * number : last_wave,
            .waste_time = (405 + 13 * number + 7 * level) * 1000LL,
            .result_time = SampleTime(number + 5 * level),
            .is_win = !is_endless};
    std::vector<size_t> members = {place};
    if (!is_alone) members.push_back(place ^ 1);
    for (const size_t member : members) {
        const int64_t damage = is_endless ? 0 : 900'000 - 31'000 * static_cast<int64_t>(member);
        run.player_arr.push_back(
            {.session_id = People()[member].player.id, .damage = engine::BigInt(damage)});
    }
    return run;
}

// Each key of a level is used by some of the sample players.
int32_t SampleKey(const Asked& asked, size_t place, int32_t level) {
    std::vector<int32_t> keys;
    for (const EndlessKeyInfo& key : asked.service.tables.Get<EndlessLevelCampaignConfigVO>().key_info) {
        if (key.battle_level == level) keys.push_back(key.id);
    }
    return keys.empty() ? 0 : keys[place % keys.size()];
}

// Nobody has been on the mainland behind the abyss, as that is switched off.
bool IsClosed(const Asked& asked, GameMode mode, int32_t level) {
    constexpr int32_t mainland = 2;
    const auto& levels = asked.service.tables.Get<EndlessLevelCampaignConfigVO>().level_info;
    return mode == GameMode::endless && FieldOf(FirstWhere(levels, &EndlessLevelInfo::level, level),
                                                &EndlessLevelInfo::endless_type) == mainland;
}

int32_t KeyThatOpened(const Room& room) {
    if (!room.own.Is<S2C_EndlessGVERoomInfo>()) return 0;
    const auto& keys = room.own.Get<S2C_EndlessGVERoomInfo>().index_to_key_info;
    return keys.Empty() ? 0 : keys.Values().front().goods_id;
}

// Tells how the player has risen, with those around his new place; nothing when he has passed nobody.
Messages TellRise(const std::vector<Run>& runs, int32_t player, int32_t last_rank) {
    constexpr int32_t around = 3;  // places
    const int32_t rank = RankOf(runs, player), all = static_cast<int32_t>(runs.size());
    const int32_t last = last_rank == 0 ? all : last_rank;  // behind it, nobody was passed
    if (rank == 0 || rank >= last) return {};
    S2C_GVERankUpListInfo rise{.cur_self_rank = rank, .last_self_rank = last_rank};
    for (int32_t place = std::max(rank - around, 1); place <= std::min(rank + around, last); ++place) {
        const Run& run = runs[static_cast<size_t>(place) - 1];
        rise.info_list.push_back({.session_id = run.session_id,
                                  .name = run.name,
                                  .image = run.image,
                                  .gve_level = run.gve_level,
                                  .wave_index = run.wave_index,
                                  .waste_time = run.waste_time,
                                  .ornament_map = run.ornament_map,
                                  .server_id = run.server_id,
                                  .gender = run.gender,
                                  .level = run.level,
                                  .player_arr = run.player_arr,
                                  .result_time = run.result_time,
                                  .is_win = run.is_win,
                                  .peerage_info = run.peerage_info,
                                  .cur_rank = place});
    }
    return {Say(S2C_MESSAGE_TYPE::GVE_RANK_UP_LIST, rise)};
}

}  // namespace

int64_t SampleTime(int32_t number) {
    constexpr int64_t pause = 20 * 24 * 3600, apart = 31 * 3600 + 1000;  // seconds
    const int64_t now = std::time(nullptr);
    return (now - (now + number * apart) % pause) * 1000;
}

namespace {

// The one with the fewest others: in the abyss each key has its own, too.
const std::vector<Run>& RankingOf(const Asked& asked, const Room& room) {
    const int32_t key = KeyThatOpened(room);
    return RunsOf(asked, room.mode, room.level, room.is_alone ? WithWhom::Alone : WithWhom::Several,
                  key > 0 ? key : every_key);
}

Messages Keep(const Asked& asked, const Room& room, const Run& run) {
    const bool is_told = room.mode == GameMode::gve && run.is_win;
    const int32_t last_rank = is_told ? RankOf(RankingOf(asked, room), asked.player) : 0;
    const int32_t key = KeyThatOpened(room);
    asked.players.Change(asked.player, best_runs, [&](BestRuns& kept, Player&) {
        const auto known = std::ranges::find_if(kept.runs, [&](const BestRun& one) {
            return one.mode == room.mode && one.is_alone == room.is_alone && one.key == key &&
                   one.run.gve_level == room.level;
        });
        if (known == kept.runs.end()) {
            kept.runs.push_back({room.mode, room.is_alone, key, run});
        } else if (IsBetter(run, known->run)) {
            known->run = run;
        }
    });
    if (!is_told) return {};
    std::vector<Run> runs = RankingOf(asked, room);
    AddMates(asked.players, run, asked.player, runs);
    return TellRise(runs, asked.player, last_rank);
}

}  // namespace

Messages KeepBestRun(const Asked& asked, const Room& room) {
    const Payload& told = asked.message.data;
    Run run;
    if (told.Is<C2S_SendGVEBattleResult>()) {
        run = RunOf(room, told.Get<C2S_SendGVEBattleResult>());
    } else if (told.Is<C2S_SendEndlessGVEBattleResult>()) {
        run = RunOf(room, told.Get<C2S_SendEndlessGVEBattleResult>());
    }
    const bool has_own_board = room.mode == GameMode::mgve;  // a new one each week
    if (run.wave_index == 0 || has_own_board) return {};
    const auto ahead =
        std::ranges::count_if(RankingOf(asked, room), [&](const Run& other) { return IsBetter(other, run); });
    if (!asked.service.rooms.wants_time || ahead >= proven_places) return Keep(asked, room, run);
    ProveRun(asked, room);
    return {};
}

Messages KeepRunOf(const Asked& asked, const Room& room, const C2S_SendGVEBattleResult& result) {
    return Keep(asked, room, RunOf(room, result));
}

namespace {

std::vector<Run> Collect(const Asked& asked, GameMode mode, int32_t level, WithWhom company, int32_t key) {
    const size_t samples = IsClosed(asked, mode, level) ? 0 : 12;
    std::vector<Run> runs;
    for (size_t place = 0; place < samples; ++place) {
        if (key != every_key && SampleKey(asked, place, level) != key) continue;
        runs.push_back(SampleRun(place, mode, level, company));
        ShowAll(asked.players, People()[place].player, runs.back());
    }
    for (const int32_t id : asked.players.Ids()) {
        const Run* best = nullptr;
        const auto kept = asked.players.See(id, best_runs);
        for (const BestRun& one : kept->runs) {
            const bool counts = one.mode == mode && (level == every_level || one.run.gve_level == level) &&
                                (key == every_key || one.key == key) &&
                                (company == WithWhom::Any || one.is_alone == (company == WithWhom::Alone));
            if (counts && (!best || IsBetter(one.run, *best))) best = &one.run;
        }
        if (!best) continue;
        runs.push_back(*best);
        ShowAll(asked.players, *asked.players.Find(id), runs.back());
    }
    std::ranges::stable_sort(runs, IsBetter);
    return runs;
}

}  // namespace

const std::vector<Run>& RunsOf(const Asked& asked, GameMode mode, int32_t level, WithWhom company,
                               int32_t key) {
    return Boards<Run>::Get(asked, {static_cast<int32_t>(mode), level, static_cast<int32_t>(company), key},
                            [&] { return Collect(asked, mode, level, company, key); });
}

}  // namespace game
