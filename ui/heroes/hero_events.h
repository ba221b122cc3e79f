#pragma once

#include <cstdint>

#include "base/event.h"

namespace game::EVENT_DEFINE {

EVENT(UPDATE_HERO_SHOW_ICON, int32_t)  // the hero or skin that looks different now; 0: any may
EVENT(CHOOSE_SOUL_ITEM)                // another soul is looked at
EVENT(CHOOSE_ACCESSORIES_SITE_ITEM)    // another place for accessories

}  // namespace game::EVENT_DEFINE
