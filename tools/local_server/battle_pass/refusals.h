#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused NotEarnedYet{2290};    // on the way of the battle pass
constexpr Refused HeroToBeChosen{2291};  // before he can be had
constexpr Refused PassIsComplete{2292};
constexpr Refused NotPaid{2294};

}  // namespace game::refused
