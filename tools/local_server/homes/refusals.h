#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused NoSuchShelf{2340};  // or place on it
constexpr Refused NotHisToShow{2341};
constexpr Refused ShownAlready{2342};

}  // namespace game::refused
