#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"
#include "net/messages/guild.h"

// What the pages of the guild's window tell each other.
namespace game::EVENT_DEFINE {

EVENT(GUILD_CLOSE)        // out of the window
EVENT(GUILD_TOGUILDMAIN)  // from a page back to the first one
EVENT(GUILD_TO_GUILDWAR)
EVENT(GUILD_TO_GUILDRANK)
EVENT(GUILD_WAR_OPEN_TIPS_SHOW)  // the first page is seen: it may tell that a war begins

// The list of red packets is there; with the second one, somebody has sent a new one.
EVENT(GUILD_REDPACK_REFRESH)
EVENT(GUILD_REDPACK_REFRESH_NEW)
EVENT(GUILD_REDPACK_POPUI_CLOSE)  // the player has seen what was in one

EVENT(MEMBER_MANAGE_RESET)  // the server has refused something: what waits for it may be pressed again

// What is chosen in a list of guilds, in that of a search, and among the emblems.
EVENT(CHECK_GUILD, S2C_GuildSimpleInfo)
EVENT(CHECK_GUILD_FIND, S2C_GuildSimpleInfo)
EVENT(CHECK_GUILD_ICON, std::string)
EVENT(GUILD_ICON_SELECT_FINISH, std::string)     // for a guild that is still to be founded
EVENT(GUILD_SHOP_ITEM_SELECT, int32_t, int32_t)  // goods, and their level

}  // namespace game::EVENT_DEFINE
