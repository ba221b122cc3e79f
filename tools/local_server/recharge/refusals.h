#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused TooMuchForMinors{2302};  // money

}  // namespace game::refused
