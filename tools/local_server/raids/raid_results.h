#pragma once

#include <cstdint>
#include <string>

#include "net/messages/raid.h"
#include "tools/local_server/server_feature.h"

namespace game {

// What raids bring: those of friends as much as those that somebody fights among robots.

// One begins whose end the server itself knows. Its level is the battle of the phase's first room.
void BeginRaidTogether(const Asked& asked, const std::string& battle_uid, int32_t battle_level);
// Told again, it says the same. The last message is RAID_CHALLENGE_RESULT.
Messages SettleRaidTogether(const Asked& asked, const std::string& battle_uid,
                            const C2S_RaidBattleResult& result);

}  // namespace game
