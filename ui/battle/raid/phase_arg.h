#pragma once

#include <cstdint>

namespace game {

// An argument of the phase that is fought (PhaseBattleVO::args); times are in frames. 0 when the phase hasn't
// got it.
int32_t PhaseArg(int32_t index);

}  // namespace game
