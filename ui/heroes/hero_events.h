#pragma once

#include <cstdint>

#include "app/stores/belongings/item_any_info.h"
#include "base/event.h"

namespace game::EVENT_DEFINE {

EVENT(UPDATE_HERO_SHOW_ICON, int32_t)    // the hero or skin that looks different now; 0: any may
EVENT(SHOW_GET_ITEM_TIPS, ItemAnyInfo)   // too little of it is there: where is it to be had?
EVENT(CHOOSE_HERO_GET_ITEM)              // another thing that heroes grow with is looked at
EVENT(HERO_QUALITY_UP_CHOOSE)            // somebody else is to get a better quality for a single thing
EVENT(HERO_QUALITY_UP_RESULT, int32_t)   // a hero has a better quality, of which nobody has told yet
EVENT(REFRESH_HERO_STRENGTHEN_BUFF)      // what a hero wears, or his souls, give something else now
EVENT(HERO_AWAKE_ATTR, int32_t)          // a skin: what would he be like, awakened?
EVENT(HERO_AWAKE_RESULT, int32_t)        // and what has become of him?
EVENT(UPDATE_CHOOSE_SKIN, int32_t)       // of a hero, by its place among those that are shown
EVENT(UPDATE_MIDDLE_SKIN, int32_t)       // the skin that is looked at
EVENT(CHANGE_HERO_UPDATE_SKIN, int32_t)  // the form that a skin has taken on
EVENT(HERO_BOOK_TO_UPGACHA)              // a skin is to be drawn
EVENT(UPDATE_WING_STATE)
EVENT(CHOOSE_SOUL_ITEM)              // another soul is looked at
EVENT(CHOOSE_ACCESSORIES_SITE_ITEM)  // another place for accessories

}  // namespace game::EVENT_DEFINE
