/*
 * Queues the waves that tutorial steps call for, each as a row with its start time, on top of
 * CalledWaves.
 */
#include "battle/tutorials/tutorial_waves.h"

#include "battle/loop/time_utils.h"

namespace game {

void TutorialMakeEnemyManager::Init(const BattleStart& start) {
    CalledWaves::Init(start);
    SetPlayerCount(1);
}

void TutorialMakeEnemyManager::TutotialCommondDoMakeEnemy(int32_t session_id, const WaveSVO& wave) {
    TutotialWaveDoMakeEnemy(session_id, wave, TimeUtils::GetCurrentTimeIndex());
}

void TutorialMakeEnemyManager::TutotialWaveDoMakeEnemy(int32_t session_id, const WaveSVO& wave,
                                                       int32_t time_index) {
    // With time_index 100 and spawn_enemy_time 30 the row starts at 130 plus first_enemy.
    AddRow(wave, time_index + wave.spawn_enemy_time + first_enemy, session_id);
}

}  // namespace game

INSTANCE(game::TutorialMakeEnemyManager)
