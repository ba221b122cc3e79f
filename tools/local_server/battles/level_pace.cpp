#include "tools/local_server/battles/level_pace.h"

#include <algorithm>

#include "battle/modes/wave_core.h"
#include "config/managers/lookup.h"

namespace game {

LevelPace::LevelPace(const BattleSpawnsConfigVO& waves, int32_t ready_frames, const Choices& choices) {
    BattleSpawns spawns(waves);
    spawns.ApplyBattleMultipliers(choices.speed_up);
    int32_t wave = 1, start = ready_frames, skipped_until = 0;
    for (const WaveSVO& row : spawns.GetBattleSpawnsConfigVO()) {
        if (row.wave != wave) {
            const auto skip = choices.skips.find(wave);
            if (skip != choices.skips.end()) skipped_until = wave + skip->second;
            // The vote begins when all enemies of a wave have come, which is before its end.
            if (wave > skipped_until && skip == choices.skips.end())
                start += spawns.GetCurrentWaveTimeIndex(wave);
            wave = row.wave;
        }
        const int32_t frame = start + row.spawn_enemy_time;
        const auto [first, is_new] = starts_.try_emplace(wave, frame);
        first->second = std::min(first->second, frame);
        const EnemyVO* enemy = spawns.FindEnemy(row.enemy_id);
        const bool is_final =
            enemy && (enemy->type == EnemyType::FINAL_BOSS_1 || enemy->type == EnemyType::FINAL_BOSS_2);
        if (!is_final) continue;
        victory_ = std::max(victory_, frame);
        last_ = std::min(last_, wave);
    }
    has_waves_ = !starts_.empty();
    if (has_waves_ && victory_ == 0) victory_ = starts_.rbegin()->second;
}

bool LevelPace::CanReach(int32_t wave, int32_t frames) const {
    if (wave <= 0 || !has_waves_) return wave >= 0;
    const auto start = starts_.find(wave);
    if (start == starts_.end()) return false;
    // Who comes for points behind the last boss waits for nothing but his fall.
    const int32_t first = wave > last_ ? std::min(start->second, victory_) : start->second;
    return frames + WaveRules().announcement >= first;
}

}  // namespace game
