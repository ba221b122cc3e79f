#pragma once

#include <cstdint>

#include "base/event.h"

namespace game::EVENT_DEFINE {

EVENT(ENDLESS_BOOK_SKILL_INFO, int32_t)           // a star was pressed
EVENT(ENDLESS_BOOK_SKILL_SELECT, int32_t)         // the star that is looked at now; -1: none
EVENT(ENDLESS_BOOK_CHOOSE_TAG, int32_t, int32_t)  // a page, and 1 to use it
EVENT(REFRESH_ENDLESS_DOT)                        // the book was closed: is there still something to light?

}  // namespace game::EVENT_DEFINE
