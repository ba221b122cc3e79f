#pragma once

#include <cstdint>

namespace game {

// What one of the player's presets for battles says: the keys of its map.
enum class PRESET_TYPE : int32_t {
    PET_EQUIP = 1,  // which of the pet's sets, from 0
    ENDDLESS = 2,   // which book of talents, from 0
    MY_TEAM = 3,    // which saved team, from 0; -1: none
    BAN_CARD = 4,   // which ban pool, the same
    MAP_SKIN = 5,
    EMOJI = 6,
    PET_SKIN = 8,
};

// What a request changes about them.
enum class SET_TYPE : int32_t { SET_PAGE = 1, RENAME = 2, PRESET = 3 };

}  // namespace game
