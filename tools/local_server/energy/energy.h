#pragma once

#include <cstdint>

#include "tools/local_server/server_feature.h"

namespace game {

struct S2C_GVEInfo;

// Sends the player's energy, and how often he has bought some today.
Messages TellEnergy(const Asked& asked);
// How many times a victory in this level is rewarded: `most` times if the player has the energy for it, 0
// without any. Levels that cost no energy are rewarded once, and those of the week as often as the table
// says.
int32_t TimesPaid(const Asked& asked, int32_t level, int32_t most);
// Takes the energy for a victory, for each time that it's rewarded. A level of the week costs one attempt
// instead. TellLevels tells the player.
void PayForVictory(const Asked& asked, Changes& all, int32_t level, int32_t times);
// How much energy he has, and which levels are open.
Said TellLevels(const Asked& asked);
// Attempts in levels of the week that the player has used this week.
int32_t WeekTimes(const Asked& asked);

// The co-op levels that are open to the player, and the conditions that he doesn't meet for the others.
S2C_GVEInfo OpenLevels(const Asked& asked, const Player& player);

}  // namespace game
