#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "base/utils.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/guild_war/war_rules.h"

namespace game {

// What the server remembers of the guild war while it runs.
struct WarWatch {
    std::function<int64_t()> clock = &tolvi::Utils::GetCurrentMillisecond;  // ms since 1970
    std::vector<War> wars;                // as those who look on have been told; nobody: it stands still
    std::map<int32_t, int32_t> watchers;  // who looks on, with their guilds

    bool has_begun = false;  // it knows the wars of the run before
    int64_t told_until = 0;  // the end of the status that they know
    GameService::Clock::time_point next_look, next_roll_call;

    static WarWatch& Of(const Asked& asked);
    WarMoment Moment() const { return WarMoment::At(clock()); }
};

// 0: he has none.
int32_t GuildOf(const Asked& asked);
// Where his guild fights now; null when he has none. Good until the next of these calls.
const War* CurrentWar(const Asked& asked);

// What he does there, with what it costs him: whole or not at all. Who comes for the first time has teams
// there. Those who look on are told.
using WarDeed = std::function<Refused(WarRules& rules, Player& self)>;
Refused ActInWar(const Asked& asked, const WarDeed& deed);

// Does what is due. Yes: another status begins, and those who look on need the whole map.
bool KeepWarsGoing(GameService& service);

}  // namespace game
