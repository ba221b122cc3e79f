#pragma once

#include <vector>

#include "app/stores/belongings/play_with_adorn_vo.h"
#include "config/constants/adorn_type.h"

namespace game {

// All ornaments of a kind that the player may see, whether he has them or not: his own first, then what is
// new to him, then the latest. One that has lapsed is no longer his.
std::vector<PlayWithAdornVO> GetInfoVoList(ADORN_TYPE kind);

}  // namespace game
