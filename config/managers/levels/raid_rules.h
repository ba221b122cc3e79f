#pragma once

#include <cstdint>
#include <vector>

#include "config/records/raid.h"

// The same for the player's screens and the server.
namespace game {

// Phases are told by the battle of their first room; 0 for one that has none.
int32_t BattleOf(const RaidConfigVO& raids, const RaidPhases& phase);
// The other way round; null when none begins with this battle.
const RaidPhases* PhaseWith(const RaidConfigVO& raids, int32_t first_battle);
// They open one after the other, in each difficulty, which itself opens with the end of the one before. What
// has to be won first, or null: the phase is open.
const RaidPhases* MissingBefore(const RaidConfigVO& raids, const RaidPhases& phase,
                                const std::vector<int32_t>& won);

}  // namespace game
