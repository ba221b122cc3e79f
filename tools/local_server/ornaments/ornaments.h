#pragma once

#include <cstdint>

#include "base/ordered_map.h"
#include "net/messages/shared.h"
#include "tools/local_server/players.h"
#include "tools/local_server/server_feature.h"

namespace game {

// What others see that a player wears for show, by its kind. What has lapsed isn't seen any more. In a room
// he shows his best hero until he has chosen another card.
tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament> WornBy(const Player& player);

// After a change of how he looks: whoever sits in a room with him sees it at once.
void ShowOthers(const Asked& asked);

}  // namespace game
