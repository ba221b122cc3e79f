#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused NoStamina{1903};
constexpr Refused NotPassedYet{1904};

}  // namespace game::refused
