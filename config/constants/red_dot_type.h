#pragma once

#include <cstdint>

#include "config/constants/adorn_type.h"

namespace game {

// What a red dot stands for. Special activities have ids from 90000, ornaments those of RedDotOf.
enum class RedDotType : int32_t {
    HERO_GROWTH = -1,  // somebody can be raised: only the client marks it
    MAIL = 1,
    FRIEND_REQUEST = 2,
    BACKPACK = 3,
    VISITOR = 4,
    LIKE = 5,
    FAN = 7,
    ACHIEVEMENT = 8,
    PHOTO_LIKE = 9,
    MESSAGE = 10,
    CHATROOM = 11,
    GUILD = 14,
    NEW_TARGET = 16,
    GVE_PET = 17,
    GVE_EQUIP = 18,
    REFRESH_SHOP = 19,
    RECHARGE_REWARD = 20,
    ILLUSTRATE_HERO = 21,
    ILLUSTRATE_PET_ACCESSORY = 22,
    ILLUSTRATE_BOX = 23,
    STAR_MAP = 25,
    EMOJI = 27,
    SKIN_MAP = 28,
    GUILD_LEADER = 30,
    GUILD_SIGNIN = 35,
    ILLUSTRATE_FETTER = 38,
    HERO_ANNAL = 39,
    DISPATCH = 41,
    LOFT = 42,
    ENCYCLOPEDIA = 45,
    HERO_SOUL = 110001,
};

// The red dot of a kind of ornaments. That of a single one has its id below this one.
constexpr int32_t RedDotOf(ADORN_TYPE kind) {
    return 100000 + static_cast<int32_t>(kind);
}

}  // namespace game
