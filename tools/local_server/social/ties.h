#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "tools/local_server/players.h"

namespace game {

// A visitor of a player's page, and the time of his last visit.
struct Visit {
    int32_t player = 0;
    int64_t time = 0;  // ms since 1970
    int64_t day = 0;   // of the Calendar

    static const tolvi::RecordType Type;
};

// A player's ties to others. Sample players save nothing, so his ties to them are only saved here.
struct Ties {
    std::vector<int32_t> friends, blocked;
    std::vector<int32_t> asking;                 // to be a friend; the oldest first
    std::vector<int32_t> answered;               // sample players who have asked
    std::vector<int32_t> followed, fans;         // the latest last
    std::vector<int32_t> followed_closely;       // of those whom he follows
    std::vector<int32_t> announced;              // followed players whose logins he's told of
    std::vector<int32_t> contacts;               // with whom he has talked in private; the latest last
    tolvi::OrderedMap<int32_t, int32_t> likers;  // and how often they have liked him
    tolvi::OrderedMap<int32_t, int32_t> liked;   // sample players whom he likes, and how often
    std::vector<Visit> visits;                   // the latest last
    std::vector<int32_t> new_fans;               // who came while he was away
    std::vector<int32_t> new_visitors;           // likewise
    std::string address;                         // that he shows; nothing, or "empty": none
    int64_t hides_since = 0;                     // that he is online; ms since 1970, 0: he doesn't

    static const tolvi::RecordType Type;
};
inline constexpr Kept<Ties> ties{"social"};

inline bool IsIn(const std::vector<int32_t>& players, int32_t player) {
    return std::ranges::find(players, player) != players.end();
}
// Adds a player at the end of the list, or with `is_in` false removes him.
inline void Put(std::vector<int32_t>& players, int32_t player, bool is_in = true) {
    std::erase(players, player);
    if (is_in) players.push_back(player);
}

}  // namespace game
