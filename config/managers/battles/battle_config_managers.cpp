/*
 * Answers the JSKP and raid questions that take more than a single lookup, and sets up the
 * instance of each mode's manager. Phase data starts from a search by level, phase and difficulty,
 * whose row then goes on to the field helpers even when it is null. The clone buffs and task
 * candidates are gathered into new containers, so callers may change them.
 */
#include "config/managers/battles/battle_config_managers.h"

#include <algorithm>

namespace game {

int32_t JSKPBattleConfigManager::GetMakeEnemyInterval(int32_t battle_level, int32_t enemy_card_count) const {
    const JSKPBattleVO* level = Level(battle_level);
    // The level is tested here because FieldOf would give an empty list, and this answer has to be
    // -1 instead.
    return level ? NearestItem(level->make_enemy_interval, enemy_card_count) : -1;
}

const PhaseBattleVO* RaidBattleConfigManager::GetPhaseBattleVO(int32_t level, int32_t phase_id,
                                                               int32_t difficulty) const {
    // All three fields must match; of several such rows, the first in the table counts.
    const PhaseBattleVO* phase =
        FirstWhere(Data().phase_battle_vo, &PhaseBattleVO::level, level, &PhaseBattleVO::phase_id, phase_id,
                   &PhaseBattleVO::difficulty, difficulty);
    return OrMissing(phase, "没有这个PhaseBattleVO===phase_id===", phase_id, "===difficulty===", difficulty,
                     "===level===", level);
}

int32_t RaidBattleConfigManager::GetCannonReadyChooseTime(int32_t level, int32_t phase_id,
                                                          int32_t difficulty) const {
    const PhaseBattleVO* phase = GetPhaseBattleVO(level, phase_id, difficulty);
    // The time is at index 2 of the phase's args, so the order of args in the data matters.
    return static_cast<int32_t>(ItemAt(FieldOf(phase, &PhaseBattleVO::args), 2));
}

std::map<int32_t, int32_t> RaidBattleConfigManager::GetBossCloneBuffByElapsedFrames(
    int32_t elapsed_frames, const tolvi::Rows<BossDebuffVO>& boss_debuffs) {
    constexpr int32_t frames_per_debuff = 900;
    // The first debuff counts from frame 0 and the second from frame 900. At 1850 frames, 1850 /
    // 900 + 1 is 3, but with two rows the count stays 2. Without rows it is 0 and the map stays
    // empty.
    const int32_t count =
        std::min(elapsed_frames / frames_per_debuff + 1, static_cast<int32_t>(boss_debuffs.Count()));
    std::map<int32_t, int32_t> buffs;
    for (int32_t at = 0; at < count; ++at) {
        if (const BossDebuffVO* debuff = RowAt(boss_debuffs, at)) {
            // A later debuff replaces an earlier one of the same trigger type; their values are
            // not added.
            buffs[debuff->trigger_type] = debuff->buff_value;
        }
    }
    return buffs;
}

std::vector<const RaidTaskConfigVO*> RaidBattleConfigManager::GetRaidInGameTaskCandidates(
    const std::vector<int32_t>& pool_ids, int32_t exclude_task_id) const {
    std::vector<const RaidTaskConfigVO*> tasks;
    for (const int32_t id : pool_ids) {
        // Ids without a task are dropped like the excluded one, so the result can be shorter than
        // the pool, or empty.
        const RaidTaskConfigVO* task = id == exclude_task_id ? nullptr : GetRaidInGameTaskConfigVO(id);
        if (task) tasks.push_back(task);
    }
    return tasks;
}

}  // namespace game

// Each manager class in the header needs its own line here, outside the namespace.
INSTANCE(game::BSYZBattleConfigManager)
INSTANCE(game::BossBattleConfigManager)
INSTANCE(game::EndlessBattleConfigManager)
INSTANCE(game::JSKPBattleConfigManager)
INSTANCE(game::RaidBattleConfigManager)
INSTANCE(game::GveBattleConfigManager)
INSTANCE(game::MgveBattleConfigManager)
INSTANCE(game::PrologueBattleConfigManager)
INSTANCE(game::PvpBattleConfigManager)
INSTANCE(game::StoneBattleConfigManager)
INSTANCE(game::StoryBattleConfigManager)
INSTANCE(game::TowerBattleConfigManager)
INSTANCE(game::YLQYBattleConfigManager)
