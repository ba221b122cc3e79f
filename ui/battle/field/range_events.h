#pragma once

#include <cstdint>

#include "base/event.h"
#include "engine/math/vector.h"

// For who tells of a skill, an item or a bond, and shows meanwhile how far it reaches.
namespace game::EVENT_DEFINE {

EVENT(SKILL_SHOW_RANGE_POS, engine::Vec3)  // where the chosen hero stands, in metres of the view
// In lengths of the battle; 0 whom he attacks, 1 heroes, 2 enemies.
EVENT(SKILL_SHOW_RANGE, float, int32_t)
EVENT(CLOSE_SKILL_SHOW_RANGE)

}  // namespace game::EVENT_DEFINE
