#pragma once

namespace game {

// The end of a duel: the eye glides to the crystal of the side that has lost, and it breaks.
void BreakCrystal(bool is_blue_team);

}  // namespace game
