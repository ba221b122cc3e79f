#pragma once

#include <cstdint>
#include <string>

#include "app/stores/belongings/item_any_info.h"
#include "engine/math/vector.h"

namespace game {

// How a reward shows, whatever it is.
struct RewardLook {
    // A text key; of heroes, cards and jades the coloured name itself.
    static std::string GetName(const ItemAnyInfo& info);
    // "empty" for those without one.
    static std::string GetIconPath(const ItemAnyInfo& info);
    static engine::Color GetColorByItemAnyInfo(const ItemAnyInfo& info);
    // Grows by quality_num with the quality; things that are shown first get show_type_num on top.
    static int32_t GetItemQualitySortNum(const ItemAnyInfo& info, int32_t quality_num, int32_t show_type_num);
};

}  // namespace game
