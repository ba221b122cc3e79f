#pragma once

#include <cstdint>

#include "base/ordered_map.h"
#include "net/messages/shared_records.h"
#include "tools/local_server/players.h"
#include "tools/local_server/server_feature.h"

namespace game {

// The ornaments that others see on a player, by kind, without expired ones. If he has chosen no card for
// rooms, it shows his best hero.
tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament> WornBy(const Player& player);

// All that he has, and what of it is new.
Messages TellOrnaments(const Asked& asked);

// Sends a player's new look to the others in his room.
void ShowOthers(const Asked& asked);

}  // namespace game
