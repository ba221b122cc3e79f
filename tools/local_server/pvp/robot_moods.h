#pragma once

#include "tools/local_server/game_service.h"

namespace game {

// Robots say in duels how they like it, now and then. Called all the time.
void ShowMoods(GameService& service);

}  // namespace game
