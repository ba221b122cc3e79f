#pragma once

#include <cstdint>
#include <vector>

#include "base/singleton.h"
#include "battle/modes/wave_core.h"
#include "battle/players/refusal.h"

namespace game {

// Waves that come when they are called, and never come again when all enemies are killed.
class CalledWaves : public WaveCore {
  public:
    void Init(const BattleStart& start);
    void Clear();
    void KillAlllEnemy();

  protected:
    static constexpr int32_t first_enemy = 60;  // comes so many frames after the call

    explicit CalledWaves(const WaveRules& rules) : WaveCore(rules) {}

    void ShowRelease(const WaveSVO& row, const EnemyVO& enemy, bool is_first, int32_t count) const override;
};

inline constexpr WaveRules train_waves{.announcement = 30, .has_shared_boss = true, .has_challenges = true};

// Enemies for training: a wave comes when the player calls it, as often as he likes.
class TrainMakeEnemyManager : public CalledWaves, public tolvi::WorldSingleton<TrainMakeEnemyManager> {
  public:
    TrainMakeEnemyManager() : CalledWaves(train_waves) {}
    void Init(const BattleStart& start);
    void Clear();
    // From now on the waves of another level come, on the same field. Enemies of the last one leave. Nobody
    // may look at the tables of the battle meanwhile.
    void ChangeLevel(int32_t battle_level, const BattleSpawnsConfigVO& waves);

    // Waves count from 0 here.
    Refusal DoMakeEnemy(int32_t wave_index);
    void DoMakeAllEnemy();
    const std::vector<WaveSVO>& GetWavesVOByWaveIndex(int32_t wave_index) const;
    // So many come at once, through the doors of as many seats. Stays for later calls.
    void ChangeMakeEnemyCount(int32_t count) { SetPlayerCount(make_count_ = count); }

  private:
    tolvi::FixedArray<int32_t> Owners() const override;
    void ShowRelease(const WaveSVO& row, const EnemyVO& enemy, bool is_first, int32_t count) const override;

    BattleStart start_;
    int32_t make_count_ = 1;
    std::map<int32_t, std::vector<WaveSVO>> waves_vo_dict_;
};

}  // namespace game
