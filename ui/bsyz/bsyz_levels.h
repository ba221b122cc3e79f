#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "app/rooms/room_rules.h"
#include "app/stores/belongings/item_any_info.h"

namespace game {

// The levels of sieges, as the hall shows them.
struct BSYZLevels {
    static constexpr int32_t first = 1;

    // The enemies, the strongest first, the season of the field, and how far round the castle they stand: in
    // eighths of a circle, from the south to the west and to the east.
    struct Look {
        std::string_view boss, besieger, landscape;
        std::string colors;
        int to_west, to_east;
    };
    static const Look& LookOf(int32_t level);
    static RoomLevel RoomOf(int32_t level);
    static std::string NameOf(int32_t level);
    static std::string DescriptionOf(int32_t level);
    // What each victory brings.
    static std::vector<ItemAnyInfo> RewardsOf(int32_t level);
};

}  // namespace game
