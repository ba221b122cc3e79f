/*
 * Groups the phase rows by level and difficulty, and finds the fewest heroes asked for one choice
 * of a phase.
 */
#include "config/managers/levels/raid_config_manager.h"

namespace game {

void RaidIndex::InitData(const RaidConfigVO& table) {
    for (const RaidPhases& row : table.raid_phases) {
        // The first row of a level creates its entry and later ones extend it. Phases keep the
        // order of the table, and repeated ones stay.
        RaidLevelVO& level = levels[row.level];
        level.level = row.level;
        level.phase_dict[row.difficulty].push_back(row.phase);
    }
}

int32_t RaidConfigManager::GetSelectMinNum(int32_t index, int32_t level, int32_t phase,
                                           int32_t difficulty) const {
    // There may be several rows; the first that has this choice counts.
    const RaidMinHeroes* row = FirstWhere(Data().min_heroes, [&](const RaidMinHeroes& row) {
        // The bounds are part of the match, so a row whose list is too short for the index is
        // passed over and a later one may answer.
        return Holds(row, &RaidMinHeroes::level, level, &RaidMinHeroes::phase, phase,
                     &RaidMinHeroes::difficulty, difficulty) &&
               index >= 0 && static_cast<size_t>(index) < row.min_heroes.size();
    });
    // The count is the second number of the entry: {7, 3} gives 3.
    return row ? ItemAt(ItemAt(row->min_heroes, index), 1) : 0;
}

}  // namespace game

INSTANCE(game::RaidConfigManager)
