/*
 * Splits the experience scale into one stretch per level, with borders halfway between the points
 * at which neighbouring levels are reached.
 */
#include "config/managers/lobby/battle_pass_config_manager.h"

namespace game {

void BattlePassIndex::InitData(const BattlePassConfigVO& table) {
    std::vector<int32_t> reached_at;
    for (const BattlePassInfo& level : table.battlepass) {
        reached_at.push_back(level.exp_level_up);
    }
    for (size_t level = 0; level < reached_at.size(); ++level) {
        const int32_t exp = reached_at[level];
        const int32_t half_below = level == 0 ? 0 : (exp - reached_at[level - 1]) / 2;
        // The last one reaches as far up as down.
        const int32_t half_above =
            level + 1 < reached_at.size() ? (reached_at[level + 1] - exp) / 2 : half_below;
        // Levels reached at 0, 100 and 300 get 0 to 50, 50 to 200 and 200 to 400.
        start_end_exp.push_back({level == 0 ? 0 : exp - half_below, exp + half_above});
    }
}

}  // namespace game

INSTANCE(game::BattlePassConfigManager)
