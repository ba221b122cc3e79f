#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused NoTrumpet{2047};

}  // namespace game::refused
