#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused NoSuchHero{1911};
constexpr Refused NotBetterYet{1912};
constexpr Refused PlaceIsClosed{1960};
constexpr Refused SoulIsClosed{1970};
constexpr Refused NothingToRefine{1971};
constexpr Refused HasItAlready{2301};

}  // namespace game::refused
