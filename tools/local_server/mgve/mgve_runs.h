#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/battle.h"
#include "net/messages/mgve.h"
#include "tools/local_server/server_feature.h"

namespace game {

// What is kept of a player's battles against the boss of the week.
struct MgveRuns {
    int64_t week = 0;
    S2C_MGVERankPlayerInfo best;  // without what he looks like
    std::vector<int32_t> received_wave_rewards;

    // Of this week.
    static MgveRuns Of(const Asked& asked);
    // A battle has ended for him. What he did to the last boss counts first, then how far he came, and how
    // fast.
    static void Keep(const Asked& asked, const C2S_SendGVEBattleResult& result);

    static const tolvi::RecordType Type;
};
constexpr Kept<MgveRuns> mgve_runs{"mgve"};

}  // namespace game
