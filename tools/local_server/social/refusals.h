#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused TooManyFriends{2070};  // of one of the two
constexpr Refused BlockedByHim{2072};
constexpr Refused TooManyBlocked{2073};
constexpr Refused NobodyNear{2110};

}  // namespace game::refused
