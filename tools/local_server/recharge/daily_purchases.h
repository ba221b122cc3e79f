#pragma once

#include <cstdint>

#include "config/constants/system_config_id.h"
#include "tools/local_server/refusals.h"
#include "tools/local_server/server_feature.h"

namespace game {

// Counts purchases of a pack that is limited to a few a day.
struct Purchases {
    int32_t count = 0;  // on this day
    int64_t day = 0;

    int32_t Today() const;
    void Count();  // one more today

    static const tolvi::RecordType Type;
};
struct SoldPack {
    int32_t count = 0;  // units in the pack; 0 if it was refused
    Refused why_not = refused::TooDear;
};
// Takes the price of a pack from the settings. Refuses if the player can't pay, or has bought it too often
// today; nobles can buy it more often.
SoldPack SellPack(const Asked& asked, Player& player, Purchases& purchases, SYSTEMCONFIG_ID pack,
                  SYSTEMCONFIG_ID most, int32_t more_purchases);

}  // namespace game
