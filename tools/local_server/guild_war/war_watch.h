#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "base/utils.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/guild_war/war.h"

namespace game {

// What the server remembers of the guild war while it runs.
struct WarWatch {
    std::function<int64_t()> clock = &tolvi::Utils::GetCurrentMillisecond;  // ms since 1970
    std::vector<War> wars;                // as those who look on have been told; nobody: it stands still
    std::map<int32_t, int32_t> watchers;  // who looks on, with their guilds

    bool has_begun = false;  // it knows the wars of the run before
    int64_t told_until = 0;  // the end of the status that they know
    GameService::Clock::time_point next_look, next_roll_call;
};

}  // namespace game
