#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused EnoughToday{1902};
constexpr Refused TooMuchForMinors{2302};  // money

}  // namespace game::refused
