#pragma once

#include <cstdint>
#include <string>

#include "config/constants/system_config_id.h"
#include "tools/local_server/refusals.h"
#include "tools/local_server/server_feature.h"

namespace game {

struct S2C_GVEInfo;

// How much of it the player has, and how often he has bought some today.
Messages TellEnergy(const Asked& asked);
// How many times a victory in a level brings its rewards: as often as the player can pay for them, and `most`
// at most. 0 without energy. Only levels that cost energy bring more than once.
int32_t TimesPaid(const Asked& asked, int32_t level, int32_t most);
// A victory in a level costs some for each time; one in a level of the week costs one of its attempts.
Said PayForVictory(const Asked& asked, int32_t level, int32_t times);
// How many of them he has used this week.
int32_t WeekTimes(const Asked& asked);

// Which co-op levels are open to the player, and which conditions of others he doesn't meet.
S2C_GVEInfo OpenLevels(const Asked& asked, const Player& player);

// What has been bought of a pack that players can have a few times a day.
struct Purchases {
    int32_t count = 0;  // on this day
    int64_t day = 0;

    int32_t Today() const;
    void Count();  // one more today

    static const tolvi::RecordType Type;
};
// How much more the player has of something, as a noble.
int32_t Privilege(const Asked& asked, const Player& player, int32_t kind);
// The same of gods, whose level rises with what nobles have paid. 0 for who has none.
int32_t GodPrivilege(const Asked& asked, const Player& player, int32_t kind);
Said TellGodLevel(const Asked& asked);
struct SoldPack {
    int32_t count = 0;  // what it holds: 0 if it was refused
    Refused why_not = refused::TooDear;
};
// Takes the price that the settings name for the pack, unless the player can't pay or has had enough today.
// Nobles can have it more often.
SoldPack SellPack(const Asked& asked, Player& player, Purchases& purchases, SYSTEMCONFIG_ID pack,
                  SYSTEMCONFIG_ID most, int32_t more_purchases);

}  // namespace game
