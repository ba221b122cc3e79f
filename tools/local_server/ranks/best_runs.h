#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <iterator>
#include <vector>

#include "config/constants/game_mode.h"
#include "net/messages/battle_records.h"
#include "net/messages/gve_records.h"
#include "tools/local_server/server_feature.h"

namespace game {

struct Room;

// A player's best battle in a level, alone or with others, and with each key. Names and portraits aren't
// saved, as they may change.
struct BestRun {
    GameMode mode = GameMode::gve;
    bool is_alone = false;
    int32_t key = 0;  // that has opened the level; 0: it needs none
    S2C_GVERankPlayerInfo run;

    static const tolvi::RecordType Type;
};
struct BestRuns {
    std::vector<BestRun> runs;

    static const tolvi::RecordType Type;
};
constexpr Kept<BestRuns> best_runs{"best_runs"};

// Whether the first run is better: a later level, then more waves, then less time.
bool IsBetter(const S2C_GVERankPlayerInfo& run, const S2C_GVERankPlayerInfo& other);

// Saves a finished battle if it's the player's best. Called when he reports its result. Answers what tells
// him that he has risen in the level's ranking. If he would be among the first, it has to be proven before
// (battles/run_proofs.h).
Messages KeepBestRun(const Asked& asked, const Room& room);
// The same for a result that is proven.
Messages KeepRunOf(const Asked& asked, const Room& room, const C2S_SendGVEBattleResult& result);

// The best battle of each player in a level, or in all, with the best one first. Sample players are among
// them.
enum class WithWhom : uint8_t { Any, Alone, Several };
constexpr int32_t every_level = 0, every_key = -1;
const std::vector<S2C_GVERankPlayerInfo>& RunsOf(const Asked& asked, GameMode mode, int32_t level,
                                                 WithWhom company, int32_t key = every_key);

// When a sample player has fought for his place, in milliseconds: on one of the last days, and still then
// when somebody looks tomorrow. After some weeks he has fought again.
int64_t SampleTime(int32_t number);

// The player's rank, which counts from 1; 0 if he isn't in the list.
template <class Place>
int32_t RankOf(const std::vector<Place>& places, int32_t player) {
    const auto own = std::ranges::find(places, player, &Place::session_id);
    return own == places.end() ? 0 : static_cast<int32_t>(own - places.begin()) + 1;
}

// Makes the answer for a ranking: its first places and the player's own.
template <class List, class Place>
List RankListOf(const std::vector<Place>& places, int32_t player) {
    constexpr std::ptrdiff_t most = 100;
    List list;
    const int32_t own = RankOf(places, player);
    if constexpr (requires { list.self_ranking; }) list.self_ranking = own;
    if (own > 0) list.self_info = places[static_cast<size_t>(own) - 1];
    const auto end = places.begin() + std::min(std::ssize(places), most);
    if constexpr (requires { list.info_list; }) {
        list.info_list.assign(places.begin(), end);
    } else {
        list.rank_list.assign(places.begin(), end);
    }
    return list;
}

}  // namespace game
