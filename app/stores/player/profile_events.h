#pragma once

#include <cstdint>

#include "base/event.h"

// The player's own data have changed.
namespace game::EVENT_DEFINE {

EVENT(REFRESH_USER_INFO)
EVENT(CLOSE_SET_USER_INFO)  // the profile is complete
EVENT(LEVELUP_REFRESH)
EVENT(CAISHEN_INFO_UPDATE)
EVENT(EVENT_BIRTHDAY, int64_t)  // the player has chosen it: its local midnight, in ms since 1970

}  // namespace game::EVENT_DEFINE
