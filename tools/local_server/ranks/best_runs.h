#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

#include "config/constants/game_mode.h"
#include "net/messages/gve.h"
#include "tools/local_server/server_feature.h"

namespace game {

struct Room;

// The best battle of a player in a level, alone or beside others, without what he looks like.
struct BestRun {
    GameMode mode = GameMode::gve;
    bool is_alone = false;
    S2C_GVERankPlayerInfo run;

    static const tolvi::RecordType Type;
};
struct BestRuns {
    std::vector<BestRun> runs;

    static const tolvi::RecordType Type;
};
constexpr Kept<BestRuns> best_runs{"best_runs"};

// Whether the first one is better: a later level, further, and then faster.
bool IsBetter(const S2C_GVERankPlayerInfo& run, const S2C_GVERankPlayerInfo& other);

// He tells how his battle in this room has ended.
void KeepBestRun(const Asked& asked, const Room& room);

// The best battle of each player, the best first: in a level, or in all. Sample players are among them.
enum class WithWhom : uint8_t { Any, Alone, Several };
constexpr int32_t every_level = 0;
std::vector<S2C_GVERankPlayerInfo> RunsOf(const Asked& asked, GameMode mode, int32_t level, WithWhom company);

// From 1; 0 for who isn't among them.
template <class Place>
int32_t RankOf(const std::vector<Place>& places, int32_t player) {
    const auto own = std::ranges::find(places, player, &Place::session_id);
    return own == places.end() ? 0 : static_cast<int32_t>(own - places.begin()) + 1;
}

// All lists of ranks say the same: the first ones, and where the player himself is.
template <class List, class Place>
List RankListOf(std::vector<Place> places, int32_t player) {
    constexpr size_t most = 100;
    List list;
    list.self_ranking = RankOf(places, player);
    if (list.self_ranking > 0) list.self_info = places[static_cast<size_t>(list.self_ranking) - 1];
    if (places.size() > most) places.resize(most);
    if constexpr (requires { list.info_list; }) {
        list.info_list = std::move(places);
    } else {
        list.rank_list = std::move(places);
    }
    return list;
}

}  // namespace game
