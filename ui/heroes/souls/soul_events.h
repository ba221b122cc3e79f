#pragma once

#include "base/event.h"

namespace game::EVENT_DEFINE {

EVENT(HERO_SOUL_REFRESH_DATA)            // the player has changed something about his heroes' souls
EVENT(HERO_SOUL_CHOOSE_BUFF_ITEM)        // another buff is to be purified
EVENT(HERO_SOUL_SHOOT_CHOOSE_ITEM)       // something else steers the fire, or nothing
EVENT(HERO_SOUL_PLAER_CHOOSE_SOUL_ITEM)  // another soul of another player is looked at
EVENT(BUY_RESOURCE_SUCCESS)              // scripts have sold what was missing for a purchase

}  // namespace game::EVENT_DEFINE
