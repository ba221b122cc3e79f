#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/heroes_records.h"
#include "net/messages/shared_records.h"
#include "tools/local_server/players.h"
#include "tools/local_server/server_feature.h"

namespace game {

// The entries of a player's illustrated book, and its experience.
inline constexpr Kept<S2C_Illustrated> illustrated_book{"book"};
// The models of the enemies that the player has met.
inline constexpr Kept<S2C_StringArrayHolder> enemies_met{"enemies"};

// The pieces of suits that the player has collected. All his heroes have the bonuses of a suit.
std::vector<int32_t> PiecesOf(const Asked& owner);

}  // namespace game
