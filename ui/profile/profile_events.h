#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"
#include "net/messages/profile.h"

// A player's profile.
namespace game::EVENT_DEFINE {

EVENT(INDIVIDUA_SUSPENDED, bool)  // whether the player who is shown is

// Somebody whom the player wants to report; or what he has written or shown, with its owner, his name and the
// id of it.
EVENT(REPORT_PLAYER, S2C_SimplePannel)
EVENT(REPORT_MESSAGE, int32_t, std::string, std::string)
EVENT(REPORT_PHOTO, int32_t, std::string, std::string)

EVENT(SHOW_SELF_HONOR, int32_t, int32_t, std::string)  // battles and victories of a season, and its dates
EVENT(SHOW_SELF_RECORD, int32_t, std::string)          // whose battle, and the id of its room

}  // namespace game::EVENT_DEFINE
