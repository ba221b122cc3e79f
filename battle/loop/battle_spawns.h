#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "battle/units/unit_records.h"
#include "config/records/enemies.h"
#include "engine/math/fixed.h"

namespace game {

// The waves of a level and the enemies in them, from its spawns file. The choices of a room make it faster.
class BattleSpawns {
  public:
    // What a room has chosen. -1 leaves it as it is.
    struct SpeedUp {
        int32_t wave_gap = -1;        // frames from the last enemy of a wave to the first of the next
        engine::Fixed speed = -1;     // of the enemies
        engine::Fixed interval = -1;  // between them
    };

    BattleSpawns() = default;
    explicit BattleSpawns(const BattleSpawnsConfigVO& file);

    // In the order of the file, until the wave makers have taken what they need.
    const std::vector<WaveSVO>& GetBattleSpawnsConfigVO() const;
    void RemoveBattleSpawnsConfigVO() { are_taken_ = true; }

    // Null, and an error in the log, for an enemy that is not in the level.
    const EnemyVO* GetEnemyDataByID(std::string_view id) const;
    // The same where there may be none.
    const EnemyVO* FindEnemy(std::string_view id) const { return enemies_.Find(id); }
    // Also those who don't come with a wave: called by others, or for a challenge.
    const tolvi::RowMap<std::string, EnemyVO>& GetAllEnemys() const { return enemies_; }
    std::shared_ptr<const EnemyConfigData> GetECSEnemyConfig(std::string_view id) const;
    const GoldBossInfo* GetGoldBossInfo(std::string_view enemy_id) const {
        return gold_boss_info_.Find(enemy_id);
    }
    // The enemies that a random one may turn out to be.
    const std::vector<std::string>& GetRandomEnemys(std::string_view enemy_id) const;

    int32_t GetMostSkills() const;  // that any enemy has

    // Each kind once, in the order in which they come. Waves count from 1.
    std::vector<const EnemyVO*> GetEnemiesOfWave(int32_t wave) const;
    int32_t CountOfWave(int32_t wave) const;  // of those who come with it
    // The doors or sides from which its enemies come.
    std::set<int32_t> GetDoorsOfWave(int32_t wave) const;
    // Waves count from 1, but this place from 0.
    std::set<int32_t> GetWaveEnemysType(int32_t wave_index) const;
    // Frames from the start of a wave to that of the next. 0, and an error in the log, for an unknown one.
    int32_t GetCurrentWaveTimeIndex(int32_t wave) const;
    int32_t GetWavesLength() const { return wave_length_; }
    // The first enemy of this type in a wave; empty without one.
    const std::string& GetFirstEnemy(int32_t wave, EnemyType::TYPE type) const;

    void ApplyBattleMultipliers(const SpeedUp& speed_up);
    // Works out the lengths of all waves again, with the first enemy of each so many times later, and applies
    // the choices once more, on top of what they have already changed.
    void ResetWaveTimeIndexDict(engine::Fixed change_interval_time);

  private:
    void MeasureWaves(int32_t start_factor);
    void ApplyIntervalMultiplier(engine::Fixed factor);
    void ApplyWaveGapOverride(int32_t gap);
    void ApplySpeedMultiplier(engine::Fixed factor);

    std::vector<WaveSVO> spawns_;
    bool are_taken_ = false;
    tolvi::RowMap<std::string, EnemyVO> enemies_;
    std::map<std::string, std::shared_ptr<const EnemyConfigData>, std::less<>> enemy_configs_;
    tolvi::RowMap<std::string, GoldBossInfo> gold_boss_info_;
    tolvi::RowMap<std::string, RandomEnemyVO> random_enemy_;
    std::map<int32_t, int32_t> wave_time_index_dict_;  // frames, by wave
    int32_t wave_length_ = 0;
    SpeedUp speed_up_;
};

}  // namespace game
