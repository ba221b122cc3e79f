#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "tools/local_server/players.h"

namespace game {

// Who has looked at a player's page, and when he did so last.
struct Visit {
    int32_t player = 0;
    int64_t time = 0;  // ms since 1970
    int64_t day = 0;   // of the Calendar

    static const tolvi::RecordType Type;
};

// What ties a player to others. Sample players keep nothing, so that what he has to do with them stands here
// alone.
struct Ties {
    std::vector<int32_t> friends, blocked;
    std::vector<int32_t> asking;                 // to be a friend; the oldest first
    std::vector<int32_t> answered;               // sample players who have asked
    bool was_asked = false;                      // by sample players: they do so once
    std::vector<int32_t> followed, fans;         // the latest last
    std::vector<int32_t> followed_closely;       // of those whom he follows
    std::vector<int32_t> announced;              // the same, when they come into the game
    tolvi::OrderedMap<int32_t, int32_t> likers;  // and how often they have liked him
    tolvi::OrderedMap<int32_t, int32_t> liked;   // the same for sample players whom he likes
    std::vector<Visit> visits;                   // the latest last
    std::string address;                         // that he shows; nothing, or "empty": none

    static const tolvi::RecordType Type;
};
inline constexpr Kept<Ties> ties{"social"};

inline bool IsIn(const std::vector<int32_t>& players, int32_t player) {
    return std::ranges::find(players, player) != players.end();
}
// As the last one.
inline void Put(std::vector<int32_t>& players, int32_t player, bool is_in = true) {
    std::erase(players, player);
    if (is_in) players.push_back(player);
}

}  // namespace game
