#pragma once

#include <cstdint>

#include "app/stores/belongings/item_any_info.h"
#include "base/event.h"

namespace game::EVENT_DEFINE {

EVENT(UPDATE_HERO_SHOW_ICON, int32_t)   // the hero or skin that looks different now; 0: any may
EVENT(SHOW_GET_ITEM_TIPS, ItemAnyInfo)  // too little of it is there: where is it to be had?
EVENT(HERO_QUALITY_UP_RESULT, int32_t)  // a hero has a better quality, of which nobody has told yet
EVENT(CHOOSE_SOUL_ITEM)                 // another soul is looked at
EVENT(CHOOSE_ACCESSORIES_SITE_ITEM)     // another place for accessories

}  // namespace game::EVENT_DEFINE
