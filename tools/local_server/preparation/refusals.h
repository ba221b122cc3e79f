#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused NoSuchPreset{1980};
constexpr Refused NotHisOwn{1981};  // so that he can't take it into a battle

}  // namespace game::refused
