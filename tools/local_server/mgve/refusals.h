#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused WaveNotReached{2140};
constexpr Refused AlreadyTaken{2141};

}  // namespace game::refused
