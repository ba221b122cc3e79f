#pragma once

#include "tools/local_server/game_service.h"

namespace game {

// Counts a duel in teams for the player's run of this week, which it begins if necessary.
void CountForRun(const Asked& asked, Changes& all, bool is_won);
// Whether the player has ended it, so that nothing counts until he begins another one.
bool HasEndedRun(const Asked& asked);

}  // namespace game
