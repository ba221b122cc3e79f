#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "app/stores/belongings/item_any_info.h"

namespace game {

// The description of an item, besides its name and picture.
struct ItemTip {
    std::string text;
    bool has_quality = false;           // its name has the colour of that
    std::optional<int64_t> owned;       // nothing where it isn't counted
    std::vector<ItemAnyInfo> contents;  // items that may be in it
    std::vector<int32_t> jumps;         // where it's to be had: keys of item_jump
    bool is_bag = false;                // the player can open it
    std::optional<int32_t> hero_style;  // of the heroes whom it's for
};

// Empty for kinds without a description, and for ids that this client doesn't know.
std::optional<ItemTip> TellOf(const ItemAnyInfo& info);
// Everything that may be in a gift bag; nothing for other items.
std::vector<ItemAnyInfo> AllInBag(int32_t item_id);

}  // namespace game
