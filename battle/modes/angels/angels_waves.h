#pragma once

#include <cstdint>

#include "battle/modes/pvp_waves.h"

namespace game {

// Sends the enemies of angels and demons: so many waves in each round, to both sides alike. Players may buy
// more of them for themselves.
class AngleAndDemonMakeEnemyManager : public DuelWaves,
                                      public tolvi::WorldSingleton<AngleAndDemonMakeEnemyManager> {
  public:
    void Init(const BattleStart& start);
    void Clear();
    void AddTo(StateDigest& digest) const;

    // A round begins: its enemies come once the players have made ready.
    void InitDoorAndDoMakeEnemy(int32_t current_time_index);
    int32_t EnemiesOfRound(bool is_blue) const override { return all_enemy_count_[is_blue]; }

  private:
    int32_t MakeEnemyOfWave(const WaveSVO& row, EnemySpawn spawn) const override;
    void MakeSPEnemyGroup(PvpSpecialEnemyEventVO bought) override;

    int32_t battle_level_ = 0;
    int32_t start_wave_ = 0;               // the last one that was planned
    int32_t battle_start_frame_ = 0;       // more time before the first round
    int32_t all_enemy_count_[2] = {0, 0};  // of red and blue
};

}  // namespace game
