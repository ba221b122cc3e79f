#include "battle/loop/battle_spawns.h"

#include <algorithm>

#include "config/managers/lookup.h"
#include "engine/core/log.h"

namespace game {

using engine::Fixed;

BattleSpawns::BattleSpawns(const BattleSpawnsConfigVO& file)
    : enemies_(file.enemys), gold_boss_info_(file.gold_boss_info), random_enemy_(file.random_enemy) {
    for (const WaveSVO& spawn : file.spawns) spawns_.push_back(spawn);
    for (const std::string& id : enemies_.Keys()) {
        const EnemyVO* enemy = enemies_.Find(id);
        enemy_configs_[id] = enemy ? std::make_shared<const EnemyConfigData>(*enemy)
                                   : std::make_shared<const EnemyConfigData>();
    }
    wave_length_ = spawns_.empty() ? 0 : spawns_.back().wave;
    MeasureWaves(1);
}

const std::vector<WaveSVO>& BattleSpawns::GetBattleSpawnsConfigVO() const {
    static const std::vector<WaveSVO> none;
    return are_taken_ ? none : spawns_;
}

const EnemyVO* BattleSpawns::GetEnemyDataByID(std::string_view id) const {
    const EnemyVO* enemy = enemies_.Find(id);
    if (!enemy) engine::LogError("怪物表没有这个怪：", id);
    return enemy;
}

std::shared_ptr<const EnemyConfigData> BattleSpawns::GetECSEnemyConfig(std::string_view id) const {
    const auto found = enemy_configs_.find(id);
    if (found == enemy_configs_.end()) engine::LogError("怪物表没有这个怪：", id);
    return found == enemy_configs_.end() ? nullptr : found->second;
}

const std::vector<std::string>& BattleSpawns::GetRandomEnemys(std::string_view enemy_id) const {
    static const std::vector<std::string> none;
    const RandomEnemyVO* random = random_enemy_.Find(enemy_id);
    return random ? random->random_enemys : none;
}

int32_t BattleSpawns::GetMostSkills() const {
    size_t most = 0;
    for (const auto& [id, enemy] : enemies_) {
        most = std::max(most, enemy.skill_list.size());
    }
    return static_cast<int32_t>(most);
}

std::vector<const EnemyVO*> BattleSpawns::GetEnemiesOfWave(int32_t wave) const {
    std::vector<const EnemyVO*> found;
    for (const WaveSVO& spawn : spawns_) {
        const EnemyVO* enemy = spawn.wave == wave ? enemies_.Find(spawn.enemy_id) : nullptr;
        if (enemy && std::ranges::count(found, enemy) == 0) found.push_back(enemy);
    }
    return found;
}

int32_t BattleSpawns::CountOfWave(int32_t wave) const {
    int32_t count = 0;
    for (const WaveSVO& spawn : spawns_) {
        if (spawn.wave == wave) count += spawn.count;
    }
    return count;
}

std::set<int32_t> BattleSpawns::GetDoorsOfWave(int32_t wave) const {
    std::set<int32_t> doors;
    for (const WaveSVO& spawn : spawns_) {
        if (spawn.wave == wave) doors.insert(spawn.door_index);
    }
    return doors;
}

std::set<int32_t> BattleSpawns::GetWaveEnemysType(int32_t wave_index) const {
    std::set<int32_t> types;
    for (const WaveSVO& spawn : spawns_) {
        const EnemyVO* enemy = spawn.wave == wave_index + 1 ? enemies_.Find(spawn.enemy_id) : nullptr;
        if (enemy) types.insert(enemy->type);
    }
    if (types.empty()) engine::LogError("没有这波怪的类型信息============", wave_index + 1);
    return types;
}

int32_t BattleSpawns::GetCurrentWaveTimeIndex(int32_t wave) const {
    const auto found = wave_time_index_dict_.find(wave);
    if (found != wave_time_index_dict_.end()) return found->second;
    engine::LogError("没有这波怪的时间信息============", wave);
    return 0;
}

const std::string& BattleSpawns::GetFirstEnemy(int32_t wave, EnemyType::TYPE type) const {
    static const std::string none;
    for (const WaveSVO& spawn : spawns_) {
        const EnemyVO* enemy = spawn.wave == wave ? enemies_.Find(spawn.enemy_id) : nullptr;
        if (enemy && enemy->type == type) return spawn.enemy_id;
    }
    return none;
}

void BattleSpawns::MeasureWaves(int32_t start_factor) {
    wave_time_index_dict_.clear();
    for (const WaveSVO& spawn : spawns_) {
        const int32_t length = spawn.spawn_enemy_time * start_factor + spawn.interval * spawn.count;
        const auto [wave, is_new] = wave_time_index_dict_.try_emplace(spawn.wave, length);
        wave->second = std::max(wave->second, length);
    }
}

// In this order: the gap is that between the enemies as they come now.
void BattleSpawns::ApplyBattleMultipliers(const SpeedUp& speed_up) {
    speed_up_ = speed_up;
    ApplyIntervalMultiplier(speed_up.interval);
    ApplyWaveGapOverride(speed_up.wave_gap);
    ApplySpeedMultiplier(speed_up.speed);
}

void BattleSpawns::ResetWaveTimeIndexDict(Fixed change_interval_time) {
    MeasureWaves((1 + change_interval_time).ToInt());
    ApplyBattleMultipliers(speed_up_);
}

void BattleSpawns::ApplyIntervalMultiplier(Fixed factor) {
    if (factor < 0 || factor == 1) return;
    for (WaveSVO& spawn : spawns_) {
        spawn.interval = (spawn.interval * factor).ToInt();
        spawn.spawn_enemy_time = (spawn.spawn_enemy_time * factor).ToInt();
    }
    MeasureWaves(1);
}

void BattleSpawns::ApplyWaveGapOverride(int32_t gap) {
    if (gap < 0) return;
    struct Times {
        int32_t first = INT32_MAX;
        int32_t last = INT32_MIN;
    };
    std::map<int32_t, Times> waves;  // when their first and their last enemy come
    for (const WaveSVO& spawn : spawns_) {
        Times& wave = waves[spawn.wave];
        wave.first = std::min(wave.first, spawn.spawn_enemy_time);
        wave.last = std::max(wave.last, spawn.spawn_enemy_time + spawn.interval * (spawn.count - 1));
    }
    for (auto wave = waves.begin(); wave != waves.end(); ++wave) {
        const auto next = std::next(wave);
        if (next == waves.end()) break;
        const int32_t length = gap + wave->second.last - next->second.first;
        if (length < 0) {
            engine::LogWarning("wave_gap=", gap, " 导致 wave_time_index_dict[", wave->first, "] 为负值 ",
                               length, "，可能引发时序异常");
        }
        wave_time_index_dict_[wave->first] = length;
    }
}

void BattleSpawns::ApplySpeedMultiplier(Fixed factor) {
    if (factor < 0 || factor == 1) return;
    for (auto& [id, config] : enemy_configs_) {
        auto faster = std::make_shared<EnemyConfigData>(*config);
        faster->move_speed = (faster->move_speed * factor).ToInt();
        config = std::move(faster);
    }
}

}  // namespace game
