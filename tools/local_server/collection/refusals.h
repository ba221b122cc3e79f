#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused NothingToEnter{2050};

}  // namespace game::refused
