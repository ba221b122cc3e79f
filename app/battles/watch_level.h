#pragma once

#include <cstdint>

namespace game {

struct S2C_GVEBattleReport;

// Shows a battle of before in a level that players fight side by side, as the first of them saw it. Whoever
// watches changes nothing.
void WatchLevel(int32_t level, const S2C_GVEBattleReport& report);

}  // namespace game
