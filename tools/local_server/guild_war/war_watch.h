#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "base/utils.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/guild_war/war_rules.h"

namespace game {

// The state of the guild war that the server needs while it runs.
struct WarWatch {
    std::function<int64_t()> clock = &tolvi::Utils::GetCurrentMillisecond;  // ms since 1970
    std::vector<War> wars;                // as those who look on have been told; nobody: it stands still
    std::map<int32_t, int32_t> watchers;  // who looks on, with their guilds

    bool has_begun = false;         // the wars of the run before are loaded
    int64_t told_until = 0;         // the end of the status that they know
    int64_t guilds_know_until = 0;  // the same for those who see their guild's page
    GameService::Clock::time_point next_look, next_roll_call;

    static WarWatch& Of(const Asked& asked);
    WarMoment Moment() const { return WarMoment::At(clock()); }
};

// The player's guild, or 0.
int32_t GuildOf(const Asked& asked);
// The war in which the player's guild fights; null without a guild. Valid until the next call of one of
// these.
const War* CurrentWar(const Asked& asked);

// Does something in the war for a player, with the price that he pays: all of it or nothing. If it's his
// first order, his teams join. Those who look on are told of the change.
using WarDeed = std::function<Refused(WarRules& rules, Player& self)>;
Refused ActInWar(const Asked& asked, const WarDeed& deed);

// Does what is due. Returns true if another phase has begun, so that those who look on need the whole map.
bool KeepWarsGoing(GameService& service);

}  // namespace game
