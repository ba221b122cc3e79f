#pragma once

#include <cstdint>
#include <vector>

#include "base/ordered_map.h"
#include "net/messages/guild_war_records.h"
#include "tools/local_server/guild_war/war.h"
#include "tools/local_server/guild_war/war_moment.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/server_feature.h"

namespace game {

// The power of each of a player's heroes in the guild war.
tolvi::OrderedMap<int32_t, int32_t> HeroPowersOf(const Asked& asked);
// The player's teams. They are made up of his strongest heroes, so that all teams are about equally strong.
std::vector<S2C_ReadySquadInfo> SquadsOf(const Asked& asked);
// The average power of a player's teams.
int32_t PowerOf(const std::vector<S2C_ReadySquadInfo>& squads);

S2C_GuildWarfareGuildInfo InWar(const GuildRecord& guild);
bool HasPlayers(const GuildRecord& guild);
// The opponents of a guild in a new war: guilds with players first, and then sample guilds of about the same
// level.
std::vector<S2C_GuildWarfareGuildInfo> GroupOf(const Guilds& all, const GuildRecord& own,
                                               const WarMoment& moment, const std::vector<War>& wars);

}  // namespace game
