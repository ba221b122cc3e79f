#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused NotDeepEnough{2220};
constexpr Refused SweptToday{2221};
constexpr Refused NoSweepThere{2222};
constexpr Refused NothingToSweep{2223};
constexpr Refused NoSuchPace{2230};  // of a room's battle

}  // namespace game::refused
