/*
 * Works out in which order raid phases open, using the battle of a phase's first room as its mark.
 * PhaseWith turns that mark back into a phase, and MissingBefore looks it up among the battles
 * already won. The order of the rows in raid_phases is the order of play.
 */
#include "config/managers/levels/raid_rules.h"

#include "config/managers/lookup.h"

namespace game {

int32_t BattleOf(const RaidConfigVO& raids, const RaidPhases& phase) {
    return FieldOf(FirstWhere(raids.phase_rooms, &RaidPhaseRoom::level, phase.level, &RaidPhaseRoom::phase,
                              phase.phase, &RaidPhaseRoom::difficulty, phase.difficulty),
                   &RaidPhaseRoom::battle_level);
}

const RaidPhases* PhaseWith(const RaidConfigVO& raids, int32_t first_battle) {
    return FirstWhere(raids.raid_phases, [&](const RaidPhases& phase) {
        // Phases without a room all have battle 0, so without the first check a 0 would match one
        // of them.
        return first_battle > 0 && BattleOf(raids, phase) == first_battle;
    });
}

// With rows A, B of difficulty 1 and C, D of difficulty 2, D waits for C, and C, the first of its
// difficulty, waits for B.
const RaidPhases* MissingBefore(const RaidConfigVO& raids, const RaidPhases& phase,
                                const std::vector<int32_t>& won) {
    const RaidPhases *before = nullptr, *last_of_easier = nullptr;
    bool is_found = false;
    for (const RaidPhases& row : raids.raid_phases) {
        if (row.difficulty == phase.difficulty - 1) last_of_easier = &row;
        if (row.difficulty != phase.difficulty || is_found) continue;
        // Compares addresses, so the phase must be a row of this very table; a copy would never be
        // found, and the last row of its difficulty would count as the one before.
        is_found = &row == &phase;
        if (!is_found) before = &row;
    }
    if (!before) before = last_of_easier;
    const auto is_won = [&](const RaidPhases& row) { return Has(won, BattleOf(raids, row)); };
    // A phase that has been won stays open even if the one before it has not.
    return before && !is_won(*before) && !is_won(phase) ? before : nullptr;
}

}  // namespace game
