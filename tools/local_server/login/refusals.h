#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused NoSuchInvitation{2288};  // the code leads to nobody

}  // namespace game::refused
