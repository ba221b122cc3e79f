#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"

// The player's own data have changed.
namespace game::EVENT_DEFINE {

EVENT(REFRESH_USER_INFO)
EVENT(CLOSE_SET_USER_INFO)  // the profile is complete
EVENT(LEVELUP_REFRESH)
EVENT(CAISHEN_INFO_UPDATE)
EVENT(NOBLE_LEVEL_UP, int32_t, int32_t)  // from one level to another
// A minor can't pay that: why, as a text key, what he may still spend, in hundredths, and whether to tell it.
EVENT(ANTI_INDULGE_TIP, std::string, int64_t, bool)
EVENT(MGVE_RANK_REWARD)         // has come while the player is in the hall, and is saved until he sees it
EVENT(EVENT_BIRTHDAY, int64_t)  // the player has chosen it: its local midnight, in ms since 1970

}  // namespace game::EVENT_DEFINE
