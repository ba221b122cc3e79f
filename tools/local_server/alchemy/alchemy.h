#pragma once

#include <cstdint>

#include "base/ordered_map.h"
#include "net/messages/endless.h"
#include "tools/local_server/server_feature.h"

namespace game {

// The pieces that a player has ever got, and how far that has brought him.
S2C_EGVEAlchemyInfo AlchemyOf(const Asked& asked);

// He has got so many of each in a battle. The more they are worth, the more he learns.
void LearnAlchemy(const Asked& asked, const tolvi::OrderedMap<int32_t, int32_t>& pieces);

}  // namespace game
