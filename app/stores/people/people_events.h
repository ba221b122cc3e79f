#pragma once

#include "base/event.h"

// Friends, guild, invitations.
namespace game::EVENT_DEFINE {

EVENT(UPDATE_RRIEND)
EVENT(REFRESH_FRIEND_APPLY_TIPS)
EVENT(UPDATE_GUILD_INFO)
EVENT(GUILD_JOINED)    // just now; the store has it already
EVENT(GUILD_EXPELLED)  // from it, by its leaders
EVENT(GUILD_NONE)      // the player has no guild, or no longer one: a screen of it shows how to get into one
EVENT(GUILD_REFRESH_UPDATE_MEMBER)
EVENT(INVITATION_REFRESH_JOINROOM_DATA)

}  // namespace game::EVENT_DEFINE
