#pragma once

#include "net/messages/heroes_records.h"
#include "net/messages/shared_records.h"
#include "tools/local_server/players.h"

namespace game {

// The entries of a player's illustrated book, and its experience.
inline constexpr Kept<S2C_Illustrated> illustrated_book{"book"};
// The models of the enemies that the player has met.
inline constexpr Kept<S2C_StringArrayHolder> enemies_met{"enemies"};

}  // namespace game
