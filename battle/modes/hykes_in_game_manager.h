#pragma once

#include <cstdint>

#include "base/fixed_array.h"
#include "base/singleton.h"
#include "config/constants/game_mode.h"

namespace game {

// The perks of the players.
class HykesInGameManager : public tolvi::WorldSingleton<HykesInGameManager> {
  public:
    void Init(const tolvi::FixedArray<int32_t>& players, GameMode game_mode, int32_t battle_level);
    // Gives the players of a tower the perks that they brought along.
    void TowerInitHykes();
    void FrameUpdate();
    void Clear();
};

}  // namespace game
