#pragma once

#include <cstdint>

#include "ui/battle/raid/raid_phase_ui.h"
#include "ui/battle/raid/vote_panel.h"

// A raid without a battle, for tests and --screen: three rooms with four players each; the own player is the
// first of his. Whatever happens there, the trial raises as an event.
namespace game::RaidTrial {

void Begin(int32_t level, int32_t phase);
// The session id of the player at this place of a room.
int32_t PlayerOf(int32_t room, int32_t place);
// A vote for which half of the players are, and a quarter against.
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
