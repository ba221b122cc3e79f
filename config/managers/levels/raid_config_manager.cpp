#include "config/managers/levels/raid_config_manager.h"

namespace game {

void RaidIndex::Build(const RaidConfigVO& table) {
    ForEachRow(table.raid_phases, [&](const RaidPhases& row) {
        RaidLevelVO& level = levels[row.level];
        level.level = row.level;
        level.phase_dict[row.difficulty].push_back(row.phase);
    });
}

int32_t BattleOf(const RaidConfigVO& raids, const RaidPhases& phase) {
    return FieldOf(FirstWhere(raids.phase_rooms, &RaidPhaseRoom::level, phase.level, &RaidPhaseRoom::phase,
                              phase.phase, &RaidPhaseRoom::difficulty, phase.difficulty),
                   &RaidPhaseRoom::battle_level);
}

const RaidPhases* MissingBefore(const RaidConfigVO& raids, const RaidPhases& phase,
                                const std::vector<int32_t>& won) {
    const RaidPhases *before = nullptr, *last_of_easier = nullptr;
    bool is_found = false;
    ForEachRow(raids.raid_phases, [&](const RaidPhases& row) {
        if (row.difficulty == phase.difficulty - 1) last_of_easier = &row;
        if (row.difficulty != phase.difficulty || is_found) return;
        is_found = &row == &phase;
        if (!is_found) before = &row;
    });
    if (!before) before = last_of_easier;
    const auto is_won = [&](const RaidPhases& row) { return Has(won, BattleOf(raids, row)); };
    return before && !is_won(*before) && !is_won(phase) ? before : nullptr;
}

int32_t RaidConfigManager::GetSelectMinNum(int32_t index, int32_t level, int32_t phase,
                                           int32_t difficulty) const {
    // There may be several rows; the first that has this choice counts.
    const RaidMinHeroes* row = FirstWhere(Data().min_heroes, [&](const RaidMinHeroes& row) {
        return Holds(row, &RaidMinHeroes::level, level, &RaidMinHeroes::phase, phase,
                     &RaidMinHeroes::difficulty, difficulty) &&
               index >= 0 && static_cast<size_t>(index) < row.min_heroes.size();
    });
    return row ? ItemAt(ItemAt(row->min_heroes, index), 1) : 0;
}

}  // namespace game

INSTANCE(game::RaidConfigManager)
