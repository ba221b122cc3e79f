#pragma once

#include <cstdint>

#include "base/ordered_map.h"
#include "net/messages/endless_records.h"
#include "tools/local_server/server_feature.h"

namespace game {

// How often the player has got each alchemy piece, and the level that he has reached with them.
S2C_EGVEAlchemyInfo AlchemyOf(const Asked& asked);

// Adds pieces that the player got in a battle, with their numbers. Valuable pieces give more experience.
void LearnAlchemy(const Asked& asked, const tolvi::OrderedMap<int32_t, int32_t>& pieces);

}  // namespace game
