#pragma once

#include <cstdint>
#include <vector>

#include "base/cell.h"
#include "base/published.h"
#include "base/singleton.h"

namespace game {

// Companions and rivals whom nobody plays have session ids from here on, as no unit of a battle has.
inline constexpr int32_t first_companion = 1'000'000'000;

// What a tutorial or a guide allows in the battle beside it. The main thread says it, and the battle asks.
class BattleTutorialManager : public tolvi::Singleton<BattleTutorialManager> {
  public:
    tolvi::Cell<bool> isRuning = false;
    tolvi::Cell<bool> isCanRefreshShop = false;  // new heroes, while it runs
    tolvi::Cell<bool> isCanAddShadow = false;
    tolvi::Cell<bool> isGuideRuning = false;
    tolvi::Cell<bool> isStoryRuning = false;       // somebody speaks, or will
    tolvi::Cell<bool> is_special_channel = false;  // the player's way leads through the prologue
    // What the next boss leaves while a tutorial runs; empty, or 0 at first: what it always does.
    tolvi::Published<std::vector<int32_t>> enemy_equip;
};

}  // namespace game
