#pragma once

#include <cstdint>

#include "ui/battle/raid/raid_phase_ui.h"
#include "ui/battle/raid/vote_panel.h"

// A raid that nobody fights, for who looks at its screens or tests them: three rooms with four players each,
// the own one first among them. Whatever happens there, he raises by hand.
namespace game::RaidTrial {

void Begin(int32_t level, int32_t phase);
// Somebody of this room, and place in it.
int32_t PlayerOf(int32_t room, int32_t place);
// Half of them agree, a quarter doesn't.
RaidVote Vote();

// For a trial of a phase:
//
//     Trial<RaidBattlePhaseUI, RaidTrial::Phase<2, 1, ShowCharge>>("raid/2.1", RaidTrial::battle)
//
// `show` is called once the phase's screen stands there.
inline constexpr std::string_view battle = "raid_won";
void Show(RaidBattlePhaseUI& screen, int32_t level, int32_t phase, void (*show)(RaidPhaseUI& shown));
template <int32_t level, int32_t phase, void (*show)(RaidPhaseUI& screen) = nullptr>
void Phase(RaidBattlePhaseUI& screen) {
    Show(screen, level, phase, show);
}

}  // namespace game::RaidTrial
