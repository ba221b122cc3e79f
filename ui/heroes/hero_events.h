#pragma once

#include <cstdint>

#include "base/event.h"

namespace game::EVENT_DEFINE {

EVENT(UPDATE_HERO_SHOW_ICON, int32_t)  // the hero or skin that looks different now; 0: any may

}  // namespace game::EVENT_DEFINE
