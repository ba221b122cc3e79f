/*
 * Tests a level by the same numbers as GVELevelType, under other names; null matches nothing.
 */
#pragma once

#include <cstdint>

#include "config/records/campaign.h"

namespace game {

// LevelInfo::hall_type.
enum class HallType : int32_t { Normal = 0, Hall = 1, Alone = 2, Week = 4, Prologue = 5 };

inline bool Is(const LevelInfo* level, HallType type) {
    return level && level->hall_type == static_cast<int32_t>(type);
}

}  // namespace game
