#pragma once

#include "base/event.h"

namespace game::EVENT_DEFINE {

EVENT_FAMILY(CRYSTAL_CLOSE)  // by who has won a duel: 1 blue, 0 red

}  // namespace game::EVENT_DEFINE

namespace game {

// The eye goes where this side has lost: its crystal burns and bursts, or just goes out.
void BreakCrystal(bool is_blue_team, bool bursts = true);

}  // namespace game
