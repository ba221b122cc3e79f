#pragma once

#include <cstdint>

namespace game {

// Whether a choice has to be sent now to arrive before this frame. Whoever has picked one out by then wants
// it, even if he hasn't confirmed it.
bool IsLastMoment(int32_t end);

}  // namespace game
