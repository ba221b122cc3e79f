#pragma once

#include <cstdint>

#include "base/event.h"
#include "engine/math/vector.h"

// Raised by screens that describe a skill, an item or a bond, to show on the field how far it reaches.
namespace game::EVENT_DEFINE {

EVENT(SKILL_SHOW_RANGE_POS, engine::Vec3)  // where the chosen hero stands, in metres of the view
// The range in lengths of the battle, and for whom; 0: those whom the hero attacks, 1: heroes, 2: enemies.
EVENT(SKILL_SHOW_RANGE, float, int32_t)
EVENT(CLOSE_SKILL_SHOW_RANGE)

}  // namespace game::EVENT_DEFINE
