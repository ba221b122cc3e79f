#pragma once

#include <cstdint>
#include <vector>

#include "base/ordered_map.h"
#include "net/messages/guild_war.h"
#include "tools/local_server/server_feature.h"

namespace game {

// How strong each of a player's heroes is in the guild war.
tolvi::OrderedMap<int32_t, int32_t> HeroPowersOf(const Asked& asked);
// His teams: nobody chooses them, so the strongest lead them, and the others follow in turn.
std::vector<S2C_ReadySquadInfo> SquadsOf(const Asked& asked);

}  // namespace game
