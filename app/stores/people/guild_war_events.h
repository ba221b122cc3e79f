#pragma once

#include <cstdint>

#include "base/event.h"

// What changes on the map of the guild war. A new map raises the first three.
namespace game::EVENT_DEFINE {

EVENT(GUILD_WAR_GUILD_UPDATE)  // a guild's score, or how many cities it has
EVENT(GUILD_WAR_CITY_UPDATE)   // whose a city is, or whether it's fought for
EVENT(GUILD_WAR_TEAM_UPDATE)   // the player's teams
EVENT(GUILD_WAR_PHASE_PARAMS_UPDATE)
EVENT(GUILD_WAR_INIT_GUILD_ZONE_INDEX, int32_t)  // the first map since the war was entered: the player's zone
EVENT(GUILD_WAR_NO_TEAM)                         // an order that no team can follow

}  // namespace game::EVENT_DEFINE
