/*
 * Plans the enemies of one round at a time from the spawn table of the level. start_wave_
 * remembers how far the table is used up, and each round takes the next few waves from there. The
 * enemies of each side are counted as they are planned or bought, which is what EnemiesOfRound
 * reports.
 */
#include "battle/modes/angels/angels_waves.h"

#include <algorithm>

#include "battle/loop/battle_config_manager.h"
#include "config/managers/battles/battle_config_managers.h"

namespace game {

void AngleAndDemonMakeEnemyManager::Init(const BattleStart& start) {
    Clear();
    Start(start);
    battle_level_ = start.battle_level;
    battle_start_frame_ = BattleConfigManager::Instance().GetMakeEnemyFrame();
}

// Each round but the first also waits as long as wave 1 lasts. Behind the last wave of the table its last
// round comes again, since a round without enemies would have no end.
void AngleAndDemonMakeEnemyManager::InitDoorAndDoMakeEnemy(int32_t current_time_index) {
    const PvpBattleConfigManager& config = PvpBattleConfigManager::Instance();
    const BattleConfigManager& level = BattleConfigManager::Instance();
    const int32_t waves = config.GetAngleAndDemonWaveInterval(battle_level_);
    // With 20 waves and 3 a round, the seventh round takes 19 and 20 and leaves start_wave_ at 21.
    // The next one goes back to 20 - 3 = 17 and takes 18 to 20. The max serves a table shorter
    // than one round.
    if (start_wave_ >= level.GetWavesLength()) start_wave_ = std::max(level.GetWavesLength() - waves, 0);
    const int32_t last_wave = start_wave_ + waves;
    int32_t frame =
        current_time_index + battle_start_frame_ + config.GetAngleAndDemonReadyTime(battle_level_);
    challenges().ComeIn(frame);
    all_enemy_count_[false] = all_enemy_count_[true] = 0;
    int32_t wave = 1;
    for (const WaveSVO& row : level.GetBattleSpawnsConfigVO()) {
        if (row.wave <= start_wave_ || row.wave > last_wave) continue;
        // `wave` is still the one before, so the step is its length. The rows must be grouped by
        // wave, or one wave would move the frame on more than once.
        if (row.wave != wave) frame += level.GetCurrentWaveTimeIndex(wave);
        wave = row.wave;
        for (int32_t& count : all_enemy_count_) count += row.count;
        AddRow(row, frame);
    }
    start_wave_ = last_wave;
    battle_start_frame_ = 0;
}

int32_t AngleAndDemonMakeEnemyManager::MakeEnemyOfWave(const WaveSVO& row, EnemySpawn spawn) const {
    ShowLimitedBoss(row, *spawn.config);
    return InstantiateEcsManager::Instance().InstantiateRandomPVPEnemy(spawn);
}

void AngleAndDemonMakeEnemyManager::MakeSPEnemyGroup(PvpSpecialEnemyEventVO bought) {
    // Only the buyer's side gets more, so from here on the two counts may differ.
    all_enemy_count_[bought.is_blue] += ChallengeGroups::CountOf(bought.type, bought.session_id);
    DuelWaves::MakeSPEnemyGroup(bought);
}

void AngleAndDemonMakeEnemyManager::Clear() {
    DuelWaves::Clear();
    start_wave_ = 0;
    all_enemy_count_[false] = all_enemy_count_[true] = 0;
}

void AngleAndDemonMakeEnemyManager::AddTo(StateDigest& digest) const {
    DuelWaves::AddTo(digest);
    digest.AddAll(start_wave_, all_enemy_count_[false], all_enemy_count_[true]);
}

}  // namespace game

INSTANCE(game::AngleAndDemonMakeEnemyManager)
