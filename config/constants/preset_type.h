#pragma once

#include <cstdint>

#include "config/constants/game_mode.h"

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

// Duels have presets of their own.
constexpr bool HasPvpPresets(GameMode mode) {
    return (mode >= GameMode::pvp_1v1 && mode <= GameMode::pvp_fair) || mode == GameMode::pvp_train;
}

// Whether players bring a skill of their own.
constexpr bool HasPlayerSkills(GameMode mode) {
    return mode == GameMode::gve || mode == GameMode::mgve || mode == GameMode::endless ||
           mode == GameMode::ylqy;
}

}  // namespace game
