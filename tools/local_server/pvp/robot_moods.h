#pragma once

#include "tools/local_server/game_service.h"

namespace game {

// Lets robots in duels show an emoji now and then. Called all the time.
void ShowMoods(GameService& service);

}  // namespace game
