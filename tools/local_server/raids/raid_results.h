#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/messages/raid_records.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/server_feature.h"

namespace game {

// ---- the rewards of raids, whether they were fought with friends or among robots

// Begins a raid whose result the server itself works out. `battle_level` is that of the phase's first room.
void BeginRaidTogether(const Asked& asked, const std::string& battle_uid, int32_t battle_level);
// Gives the rewards once; repeated calls return the same. The last message is RAID_CHALLENGE_RESULT.
Settled SettleRaidTogether(const Asked& asked, const std::string& battle_uid,
                           const C2S_RaidBattleResult& result);

// The raids that the player has won up to their end, by level.
std::vector<int32_t> RaidsWonBy(const Asked& asked);

}  // namespace game
