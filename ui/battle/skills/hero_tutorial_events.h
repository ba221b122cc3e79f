#pragma once

#include <cstdint>

#include "base/event.h"

// Events for which the tutorials of skills wait.
namespace game::EVENT_DEFINE {

EVENT(HERO_TUTORIAL_SET_USE_SKILL_HERO, int32_t)  // the hero whose turn it is; -1 nobody
EVENT(HERO_TUTORIAL_SKILLUSE)                     // one was aimed and cast

}  // namespace game::EVENT_DEFINE
