#pragma once

#include <cstdint>
#include <string>

#include "config/constants/system_config_id.h"
#include "tools/local_server/refusals.h"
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

// Counts purchases of a pack that is limited to a few a day.
struct Purchases {
    int32_t count = 0;  // on this day
    int64_t day = 0;

    int32_t Today() const;
    void Count();  // one more today

    static const tolvi::RecordType Type;
};
// What the player's noble rank adds to something.
int32_t Privilege(const Asked& asked, const Player& player, int32_t kind);
// What his rank as a god adds, which rises with the payments of nobles; 0 without such a rank.
int32_t GodPrivilege(const Asked& asked, const Player& player, int32_t kind);
Said TellGodLevel(const Asked& asked);
struct SoldPack {
    int32_t count = 0;  // units in the pack; 0 if it was refused
    Refused why_not = refused::TooDear;
};
// Takes the price of a pack from the settings. Refuses if the player can't pay, or has bought it too often
// today; nobles can buy it more often.
SoldPack SellPack(const Asked& asked, Player& player, Purchases& purchases, SYSTEMCONFIG_ID pack,
                  SYSTEMCONFIG_ID most, int32_t more_purchases);

}  // namespace game
