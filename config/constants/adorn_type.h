#pragma once

#include <cstdint>

namespace game {

// Where an ornament of a player is worn.
enum class ADORN_TYPE : int32_t {
    CARD = 1,
    NAME = 2,
    ROOM = 3,
    SHOW = 4,
    HEAD = 5,
    MESSAGE_BOARD = 6,
    DECORATION = 7,
    CHAT = 8,
    ACHIEVE = 11,
    INDIVIDUALBG = 12,
    MAINBG = 13,
    RANKBG = 14,
    BATTLE_FLAG = 15,
};

}  // namespace game
