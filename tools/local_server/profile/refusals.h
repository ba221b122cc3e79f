#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused NoSuchSkin{3201};  // of those that he has

}  // namespace game::refused
