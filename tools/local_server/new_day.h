#pragma once

#include <cstdint>
#include <ctime>
#include <set>
#include <utility>

#include "tools/local_server/calendar.h"

namespace game {

// The day that players know of, for GameService::Remember. Who is there when the next one begins is told, and
// so is who comes back to it with the connection that he had before, as after a night with a sleeping
// machine.
struct KnownDay {
    // Seasons go on into the first second after midnight, so players hear of the day when that is over.
    static int64_t Latest() { return Calendar::DayOf(std::time(nullptr) - 2); }

    // True once a day for each player.
    bool IsNewFor(int32_t player) {
        const int64_t today = Latest();
        if (std::exchange(day, today) != today) knowing.clear();
        return knowing.insert(player).second;
    }

    int64_t day = Latest();
    std::set<int32_t> knowing;  // players
};

}  // namespace game
