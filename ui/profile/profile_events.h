#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"
#include "net/messages/profile_records.h"

// Events of players' profiles.
namespace game::EVENT_DEFINE {

EVENT(INDIVIDUA_SUSPENDED, bool)  // whether the player who is shown is

// The player wants to report somebody, or a message or photo of his: then the arguments are the owner, his
// name and the id of the thing.
EVENT(REPORT_PLAYER, S2C_SimplePannel)
EVENT(REPORT_MESSAGE, int32_t, std::string, std::string)
EVENT(REPORT_PHOTO, int32_t, std::string, std::string)

EVENT(SHOW_SELF_HONOR, int32_t, int32_t, std::string)  // battles and victories of a season, and its dates
EVENT(SHOW_SELF_RECORD, int32_t, std::string)          // a player, and the id of the room of his battle

}  // namespace game::EVENT_DEFINE
