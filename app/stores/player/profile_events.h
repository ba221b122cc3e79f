#pragma once

#include "base/event.h"

// The player's own data have changed.
namespace game::EVENT_DEFINE {

EVENT(REFRESH_USER_INFO)
EVENT(CLOSE_SET_USER_INFO)  // the profile is complete
EVENT(LEVELUP_REFRESH)
EVENT(CAISHEN_INFO_UPDATE)

}  // namespace game::EVENT_DEFINE
