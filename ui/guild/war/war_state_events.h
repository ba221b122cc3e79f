#pragma once

#include <cstdint>

#include "base/event.h"

// Raised between the state of the guild war and its screens.
namespace game::EVENT_DEFINE {

EVENT(JUMP_TO_GUILD_WAR)                 // from the hall
EVENT(GUILD_WAR_CLICK_CITY, int32_t)     // the player has touched it on the map
EVENT(GUILD_WAR_CLOSE)                   // the player wants to leave
EVENT(GUILD_WAR_CHOOSE_TEAM, int32_t)    // the player wants to send this team somewhere
EVENT(GUILD_WAR_MAIN_UI_CLOSE)           // so he does
EVENT(GUILD_WAR_ON_EXIT_FORMATION_EDIT)  // the player comes back from a battle

}  // namespace game::EVENT_DEFINE
