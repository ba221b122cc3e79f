#pragma once

#include <cstdint>
#include <vector>

#include "app/stores/belongings/item_any_info.h"

namespace game {

// Takes over a level that the server tells, unless it's lower. What is new or has risen becomes an entry of
// the news, with the level and whether the player had it before.
inline void TakeLevel(std::vector<ItemAnyInfo>& news, ITEM_TYPE type, int32_t id, bool had_it, int32_t& level,
                      int32_t told) {
    if (had_it && level >= told) return;
    level = told;
    news.emplace_back(id, type, 1, std::vector<int64_t>{told, had_it});
}

}  // namespace game
