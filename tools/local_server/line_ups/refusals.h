#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused TooManyLeftOut{1990};
constexpr Refused NoSuchLineUp{1991};

}  // namespace game::refused
