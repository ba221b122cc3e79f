#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused NotNobleEnough{1950};
constexpr Refused NoSuchReplay{2010};

}  // namespace game::refused
