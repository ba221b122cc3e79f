#pragma once

#include <cstdint>

namespace game {

// Of the phase that is fought (PhaseBattleVO::args), in frames where it's a time; 0 without it.
int32_t PhaseArg(int32_t index);

}  // namespace game
