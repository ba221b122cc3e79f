#pragma once

#include "net/messages/heroes.h"
#include "net/messages/shared.h"
#include "tools/local_server/players.h"

namespace game {

// What players have entered into their book, and how far that has brought them.
inline constexpr Kept<S2C_Illustrated> illustrated_book{"book"};
// The models of the enemies that they have met.
inline constexpr Kept<S2C_StringArrayHolder> enemies_met{"enemies"};

}  // namespace game
