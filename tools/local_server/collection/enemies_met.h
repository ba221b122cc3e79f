#pragma once

#include <cstdint>
#include <limits>
#include <string_view>

#include "tools/local_server/game_service.h"
#include "tools/local_server/server_feature.h"

namespace game {

// Enters the enemies of these waves into the player's book. Called after a battle.
void MeetEnemies(const Asked& asked, std::string_view spawns_path, int32_t waves);
// Does the same for a level, whose waves are in the table of its mode.
template <class Table>
void MeetEnemies(const Asked& asked, int32_t level, int32_t waves = std::numeric_limits<int32_t>::max()) {
    const auto* row = asked.service.tables.Get<Table>().level_info.Find(level);
    if (row) MeetEnemies(asked, row->spawns_path, waves);
}

}  // namespace game
