#include "config/managers/levels/tower_config_manager.h"

namespace game {

void TowerIndex::Build(const TowerConfigVO& table) {
    for (const tolvi::Rows<TowerDoubleNextStepPathVO>& nodes : table.double_next_step_path) {
        tolvi::Rows<TowerNextStepPathVO>& team_nodes = team_next_step_path.emplace_back();
        for (const TowerDoubleNextStepPathVO& node : nodes) {
            team_nodes.Add() = {node.chapter, node.level, node.choose_id, node.next_step_path};
        }
    }
}

int32_t TowerConfigManager::GetBattleLevel(int32_t exp) const {
    return FieldOr(
        LastWhere(Data().battle_exp, [&](const TowerBattleExp& level) { return level.battle_exp <= exp; }),
        &TowerBattleExp::battle_level, 1);
}

int32_t TowerConfigManager::GetBattleOf(int32_t difficulty, int32_t chapter, int32_t node,
                                        int32_t type) const {
    const TowerLevelTypeVO* row =
        FirstWhere(ItemAt(Data().level_type, difficulty - 1), &TowerLevelTypeVO::chapter, chapter,
                   &TowerLevelTypeVO::choose_id, node, &TowerLevelTypeVO::level_type, type);
    const TowerBattlePoolVO* pool = Data().battle_pool.Find(ItemAt(FieldOf(row, &TowerLevelTypeVO::args), 0));
    return pool && pool->battle_id.size() == 1 ? pool->battle_id.front() : 0;
}

}  // namespace game

INSTANCE(game::TowerConfigManager)
