#pragma once

#include <cstdint>

#include "base/event.h"

// Between the screens of a home and its state.
namespace game::EVENT_DEFINE {

EVENT(HOME_SHOW_VIST_PLAYER, int32_t,
      int32_t)                  // whose home is wanted, and what is to open there; -1: nothing
EVENT(HOME_TO_BACK_OTHER)       // back to where the visit has begun
EVENT(REFRESH_DISPATCH_BUTTON)  // it's known whose home it is

}  // namespace game::EVENT_DEFINE
