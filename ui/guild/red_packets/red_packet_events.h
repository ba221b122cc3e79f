#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"

// Raised between the screens of red packets. Events that the guild's window hears, too, are in
// ui/guild/guild_events.h.
namespace game::EVENT_DEFINE {

EVENT(GUILD_REFRESH_REDPACK_CHANGE)                     // the store knows more of one
EVENT(GUILD_OPEN_REDPACK_SENDPOP, int32_t)              // the player wants to send one of this kind
EVENT(GUILD_REDPACK_POP_SMALLITEM_SELECT, std::string)  // the red packet that lies in front now
EVENT(GUILD_REDPACK_OPEN_ANI_FINISH)
EVENT(GUILD_REDPACK_LIST_CLOSE)  // none is left to be opened
EVENT(GUILD_REDPACK_POPUI_MAINCLOSE)

}  // namespace game::EVENT_DEFINE
