#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"
#include "net/messages/guild_records.h"

// Raised between the pages of the guild's window.
namespace game::EVENT_DEFINE {

EVENT(GUILD_CLOSE)        // out of the window
EVENT(GUILD_TOGUILDMAIN)  // from a page back to the first one
EVENT(GUILD_TO_GUILDWAR)
EVENT(GUILD_TO_GUILDRANK)
EVENT(GUILD_WAR_OPEN_TIPS_SHOW)  // the first page is seen: it may tell that a war begins

// REFRESH: the list of red packets is there. The second event: somebody has sent a new one.
EVENT(GUILD_REDPACK_REFRESH)
EVENT(GUILD_REDPACK_REFRESH_NEW)
EVENT(GUILD_REDPACK_POPUI_CLOSE)  // the player has seen what was in one

EVENT(MEMBER_MANAGE_RESET)  // the server has refused something: what waits for it may be pressed again

// What is chosen: in the list of guilds, in the list that a search has found, and among the emblems.
EVENT(CHECK_GUILD, S2C_GuildSimpleInfo)
EVENT(CHECK_GUILD_FIND, S2C_GuildSimpleInfo)
EVENT(CHECK_GUILD_ICON, std::string)
EVENT(GUILD_ICON_SELECT_FINISH, std::string)     // for a guild that is still to be founded
EVENT(GUILD_SHOP_ITEM_SELECT, int32_t, int32_t)  // goods, and their level

}  // namespace game::EVENT_DEFINE
