#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused NoSuchOrnament{2310};  // of those that he has

}  // namespace game::refused
