#pragma once

#include "net/messages/mgve.h"
#include "tools/local_server/server_feature.h"

namespace game {

// Who has held out longest against the boss of this week.
S2C_MGVERankListInfo MgveRanksFor(const Asked& asked);

}  // namespace game
