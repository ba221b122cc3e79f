#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "app/stores/belongings/item_any_info.h"

namespace game {

// What there is to tell of a thing besides its name and its picture.
struct ItemTip {
    std::string text;
    std::optional<int64_t> owned;       // nothing where it isn't counted
    std::vector<ItemAnyInfo> contents;  // what may be in it
    std::vector<int32_t> jumps;         // where it's to be had: keys of item_jump
    bool is_bag = false;                // the player can open it
    std::optional<int32_t> hero_style;  // of the heroes whom it's for
};

// Nothing for kinds without a tip, and for what this client doesn't know.
std::optional<ItemTip> TellOf(const ItemAnyInfo& info);

}  // namespace game
