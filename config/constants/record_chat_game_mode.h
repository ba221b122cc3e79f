#pragma once

#include <cstdint>

namespace game {

// What a room is for, as the chat counts it: channels and calls carry it.
enum class RecordChatGameMode : int32_t {
    none = 0,
    gve = 1,
    gve_wujin = 2,
    pvp = 4,
    mgve = 5,
    wpvp = 8,
    pvp_friend = 9,
    endless = 10,
    pvp_2v2 = 11,
    bsyz = 12,
    raid = 13,
    tower = 14,
    pvp_1v1 = 15,
    pvp_1v1_rank = 16,
    pvp_1v1_friend = 17,
    ylqy = 18,
    pvp_fair = 19,
};

}  // namespace game
