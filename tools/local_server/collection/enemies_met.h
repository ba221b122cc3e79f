#pragma once

#include <cstdint>
#include <limits>
#include <string_view>

#include "tools/local_server/game_service.h"
#include "tools/local_server/server_feature.h"

namespace game {

// After a battle: whoever came with its waves, up to this one, is known to the player's book of enemies.
void MeetEnemies(const Asked& asked, std::string_view spawns_path, int32_t waves);
// The same by the level, in the table of its mode.
template <class Table>
void MeetEnemies(const Asked& asked, int32_t level, int32_t waves = std::numeric_limits<int32_t>::max()) {
    const auto* row = asked.service.tables.Get<Table>().level_info.Find(level);
    if (row) MeetEnemies(asked, row->spawns_path, waves);
}

}  // namespace game
