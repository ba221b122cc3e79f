#pragma once

#include <cstdint>
#include <vector>

#include "base/ordered_map.h"
#include "net/messages/guild_war.h"
#include "tools/local_server/guild_war/war.h"
#include "tools/local_server/guild_war/war_moment.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/server_feature.h"

namespace game {

// How strong each of a player's heroes is in the guild war.
tolvi::OrderedMap<int32_t, int32_t> HeroPowersOf(const Asked& asked);
// His teams. Nobody chooses them, so the strongest heroes make up teams that are about equally strong.
std::vector<S2C_ReadySquadInfo> SquadsOf(const Asked& asked);
// Of one of them, on the average.
int32_t PowerOf(const std::vector<S2C_ReadySquadInfo>& squads);

S2C_GuildWarfareGuildInfo InWar(const GuildRecord& guild);
bool HasPlayers(const GuildRecord& guild);
// With whom a guild meets in a new war. Those of players meet each other, and where there are too few of
// them, sample guilds of about their level.
std::vector<S2C_GuildWarfareGuildInfo> GroupOf(const Guilds& all, const GuildRecord& own,
                                               const WarMoment& moment, const std::vector<War>& wars);

}  // namespace game
