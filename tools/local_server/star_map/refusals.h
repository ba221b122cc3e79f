#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused NoSuchTalent{2160};
constexpr Refused TalentIsClosed{2161};
constexpr Refused TalentIsLit{2162};
constexpr Refused NoStarlight{2163};
constexpr Refused StarPageIsClosed{2164};

}  // namespace game::refused
