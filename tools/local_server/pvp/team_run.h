#pragma once

#include "tools/local_server/game_service.h"

namespace game {

// Counts a duel in teams for the player's run of this week, which it begins if necessary.
void CountForRun(const Asked& asked, bool is_won);

}  // namespace game
