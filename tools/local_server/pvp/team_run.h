#pragma once

#include "tools/local_server/game_service.h"

namespace game {

// A duel in teams is over: one victory or defeat more for who has joined this week's run.
void CountForRun(const Asked& asked, bool is_won);

}  // namespace game
