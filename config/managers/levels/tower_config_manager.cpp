/*
 * Copies the ways of teams into the record type of the single player's ways and turns experience
 * into a battle level.
 */
#include "config/managers/levels/tower_config_manager.h"

namespace game {

void TowerIndex::InitData(const TowerConfigVO& table) {
    for (const tolvi::Rows<TowerDoubleNextStepPathVO>& nodes : table.double_next_step_path) {
        // Adds a list even when the team has no nodes, so that places still match the
        // difficulties.
        tolvi::Rows<TowerNextStepPathVO>& team_nodes = team_next_step_path.emplace_back();
        for (const TowerDoubleNextStepPathVO& node : nodes) {
            // Filled by position: the four values must keep the order of the fields in
            // TowerNextStepPathVO.
            team_nodes.Add() = {node.chapter, node.level, node.choose_id, node.next_step_path};
        }
    }
}

int32_t TowerConfigManager::GetBattleLevel(int32_t exp) const {
    // With thresholds 100 for level 2 and 250 for level 3, 249 still gives 2. The rows must rise
    // by experience.
    return FieldOr(
        LastWhere(Data().battle_exp, [&](const TowerBattleExp& level) { return level.battle_exp <= exp; }),
        &TowerBattleExp::battle_level, 1);
}

}  // namespace game

INSTANCE(game::TowerConfigManager)
