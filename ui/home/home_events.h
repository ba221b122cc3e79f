#pragma once

#include <cstdint>

#include "base/event.h"

// Raised between the screens of a home and its state.
namespace game::EVENT_DEFINE {

EVENT(HOME_SHOW_VIST_PLAYER, int32_t,
      int32_t)                  // whose home to go to, and what to open there; -1: nothing
EVENT(HOME_TO_BACK_OTHER)       // back to where the visit has begun
EVENT(REFRESH_DISPATCH_BUTTON)  // the name of the home's owner is known

}  // namespace game::EVENT_DEFINE
