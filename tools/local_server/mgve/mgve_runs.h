#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/battle_records.h"
#include "net/messages/mgve_records.h"
#include "tools/local_server/server_feature.h"

namespace game {

// A player's results against the boss of the week.
struct MgveRuns {
    int64_t week = 0;
    S2C_MGVERankPlayerInfo best;  // without what he looks like
    std::vector<int32_t> received_wave_rewards;

    // The results of this week.
    static MgveRuns Of(const Asked& asked);
    // A player's part in a battle.
    static S2C_MGVERankPlayerInfo RunOf(int32_t player, const C2S_SendGVEBattleResult& result);
    // Saves it if it's the player's best.
    static void Keep(const Asked& asked, const C2S_SendGVEBattleResult& result);

    static const tolvi::RecordType Type;
};
constexpr Kept<MgveRuns> mgve_runs{"mgve"};

// The damage to the last boss counts first, then the wave, and then the time.
bool IsBetter(const S2C_MGVERankPlayerInfo& run, const S2C_MGVERankPlayerInfo& other);

}  // namespace game
