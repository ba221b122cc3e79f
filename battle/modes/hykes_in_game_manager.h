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
    // Commands. 1 when the perk was on offer, or 0.
    int32_t ChooseHykes(int32_t session_id, int32_t hykes_id);
    int32_t TrainChooseHykes(int32_t session_id, int32_t hykes_id);
    int32_t TrainHykesClear(int32_t session_id);

    void FrameUpdate();
    void Clear();
};

}  // namespace game
