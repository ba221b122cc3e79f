#pragma once

#include <cstdint>

#include "base/singleton.h"
#include "battle/loop/battle_start.h"
#include "battle/modes/battle_data.h"

namespace game {

// A battle against a boss, with all heroes that the player has.
class PveGameDataInBattleManager : public BattleData,
                                   public tolvi::WorldSingleton<PveGameDataInBattleManager> {
  public:
    void Init(const BattleStart& start);
    void Gameover(bool is_blue_win) override;
};

}  // namespace game
