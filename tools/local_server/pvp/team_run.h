#pragma once

#include "tools/local_server/game_service.h"

namespace game {

// A duel in teams is over: one victory or defeat more in this week's run, which he joins with it if he hasn't
// yet.
void CountForRun(const Asked& asked, bool is_won);

}  // namespace game
