#pragma once

#include "net/messages/mgve_records.h"
#include "tools/local_server/server_feature.h"

namespace game {

// The ranking of this week's boss, by who held out longest.
S2C_MGVERankListInfo MgveRanksFor(const Asked& asked);
// Whether somebody with this result would be among so many first.
bool WouldBeAmong(const Asked& asked, int32_t places, const S2C_MGVERankPlayerInfo& run);
// Gives last week's rewards, once, when the new week has begun.
void PayPlaces(GameService& service);
// The ornaments that the player has won by his place in the last week, once: his client shows a window with
// them.
Messages TellWonOrnaments(const Asked& asked);

}  // namespace game
