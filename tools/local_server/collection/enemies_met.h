#pragma once

#include <cstdint>
#include <limits>

#include "config/constants/game_mode.h"
#include "tools/local_server/server_feature.h"

namespace game {

// After a battle: whoever came with its waves, up to this one, is known to the player's book of enemies.
void MeetEnemies(const Asked& asked, GameMode mode, int32_t level,
                 int32_t waves = std::numeric_limits<int32_t>::max());

}  // namespace game
