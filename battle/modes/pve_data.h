#pragma once

#include <cstdint>

#include "base/singleton.h"
#include "battle/loop/battle_start.h"
#include "battle/modes/base_game_data_in_battle_manager.h"

namespace game {

// A battle against a boss, with all heroes that the player has.
class PveGameDataInBattleManager : public BaseGameDataInBattleManager,
                                   public tolvi::WorldSingleton<PveGameDataInBattleManager> {
  public:
    void Init(const BattleStart& start);
    void Gameover(bool is_blue_win) override;
};

}  // namespace game
