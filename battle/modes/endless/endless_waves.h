#pragma once

#include <cstdint>
#include <deque>
#include <list>
#include <string>

#include "battle/modes/wave_core.h"

namespace game {

inline constexpr WaveRules endless_waves{.waits_for_players = false,
                                         .behind_boss = WaveRules::BehindBoss::ForPoints,
                                         .has_challenges = true,
                                         .has_super_enemies = true,
                                         .shows_doors = true};

// The waves of the endless mode come in parts. Behind each the players say how many waves they skip
// (EndlessSkipWaveManager). Buffs and events send enemies beside the waves.
class EndlessMakeEnemyManager : public ModeWaves<EndlessMakeEnemyManager, endless_waves> {
  public:
    void InitDoorAndDoMakeEnemy() override;
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    // Goes on behind this wave, and sends an enemy to everybody for it. "empty" sends none.
    void SkipToWave(int32_t wave, const std::string& enemy_id, bool is_skip_wave);
    // Times are frames. The first is for everybody, the second for one player.
    void MakeSkipWaveEnemy(const std::string& enemy_id, int32_t count, int32_t make_enemy_spawn_time,
                           int32_t interval);
    void MakeWaveEnemy(int32_t session_id, const std::string& enemy_id, int32_t count);

  private:
    // Enemies beside the waves.
    struct SkipWaveEnemyMaker {
        std::string enemy_id;
        int32_t count;
        int32_t interval;
        int32_t make_enemy_frame;      // the next one comes then
        int32_t session_id = 0;        // whose they are; 0: everybody's
        int32_t wave_enemy_index = 0;  // how many have come
    };

    void DelayInit();
    void CheckUpdateWave(const WaveSVO& row) override;
    void CheckMakeEnemyByKillEnemyCount(int32_t session_id, int32_t enemy_type);
    void PlanNextPart(int32_t behind, int32_t first_frame);
    void ReleaseDue(std::list<SkipWaveEnemyMaker>& makers) const;

    std::deque<int32_t> skip_waves_;  // behind which there is a choice, and that are still to come
    int32_t current_wave_ = 0;        // that of the latest enemy
    int32_t more_enemies_ = 0;        // for everybody, in each wave
    int32_t waves_for_boss_ = 0;      // another boss comes every so many waves; 0: none
    std::list<SkipWaveEnemyMaker> skip_wave_make_enemy_list_, wave_make_enemy_list_;
};

}  // namespace game
