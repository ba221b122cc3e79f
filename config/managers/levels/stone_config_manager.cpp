/*
 * Builds the lookups of the stone table and answers the questions that need more than one step
 * through them.
 */
#include "config/managers/levels/stone_config_manager.h"

namespace game {

void StoneIndex::InitData(const StoneConfigVO& table) {
    hero_stone_dict = LastBy(table.stone, &Stone::hero_id);
    store_cell_dict = GroupBy(table.stone_cell, &StoneCell::stone_id);
    stone_skill_level = GroupBy(table.skill_level, &StoneSkillLevel::id);
    for (const auto& [id, buff] : table.jade_fixed_buff_pool) {
        // Only the id is kept here; the pools grow in the order in which the buffs are met.
        buff_pool_dict[buff.pool_id].push_back(buff.id);
    }
    for (const StoneJadeShapeType& row : table.jade_shape_type) {
        // Two keys in turn lead to a row. A later row with the same shape type and type replaces
        // the earlier one.
        jade_shape_type[row.shape_type][row.type] = &row;
    }
}

int32_t StoneConfigManager::GetStoneSkillLevelMax(int32_t skill_id) const {
    const std::vector<const StoneSkillLevel*>& levels = FindAll(Lookup().stone_skill_level, skill_id);
    // Takes the last row of the group rather than the greatest level, so the rows of a skill must
    // stand in rising order.
    return levels.empty() ? -1 : levels.back()->level;
}

// Looks up the shape first, since a shape without rows has no inner index to search.
const StoneJadeShapeType* StoneConfigManager::TryGetShapeTypeVO(int32_t shape_type, int32_t type) const {
    const RowIndex<int32_t, StoneJadeShapeType>* types = Lookup().jade_shape_type.Find(shape_type);
    return types ? Find(*types, type) : nullptr;
}

}  // namespace game

INSTANCE(game::StoneConfigManager)
