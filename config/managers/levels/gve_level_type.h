/*
 * Names the values of hall_type and tests a level for one; a null level matches none. The value 3
 * has no name.
 */
#pragma once

#include <cstdint>

#include "config/records/campaign.h"

namespace game {

// LevelInfo::hall_type.
enum class GVELevelType : int32_t {
    NORMAL = 0,
    HALL = 1,
    SINGLE_PROLOGUE = 2,
    WEEKCHALLENGE = 4,
    PROLOGUE = 5
};

inline bool Is(const LevelInfo* level, GVELevelType type) {
    return level && level->hall_type == static_cast<int32_t>(type);
}

}  // namespace game
