#pragma once

#include <cstdint>

#include "net/messages/tower.h"
#include "tools/local_server/server_feature.h"

namespace game {

// Rankings of climbers: 1 is the best climbs, 2 the sum of all points, and higher ones are the climbs of
// difficulty 1, 2 and so on.
constexpr int32_t all_tower_points = 2;
S2C_TowerRankListInfo TowerRanksFor(const Asked& asked, int32_t board);

}  // namespace game
