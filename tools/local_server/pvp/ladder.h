#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/ordered_map.h"
#include "base/serialization/record_fields.h"
#include "config/constants/game_mode.h"
#include "net/messages/pvp_records.h"
#include "tools/local_server/game_service.h"

namespace game {

// A player's rank in ranked duels. There are two arenas with a rank each.
struct Ladder {
    S2C_PVPRankLevelInfo rank, best;  // best: of this season
    int32_t points = 0;               // a full bar of them keeps him from losing a star once
    int32_t in_a_row = 0, wins = 0;   // wins: in this season
    int32_t season = 0;               // 0: he hasn't fought yet
    std::vector<int32_t> boxes;       // season rewards for ranks that he has got; saved with the first arena
    tolvi::OrderedMap<int32_t, S2C_PVPArenaRankInfo> past;  // earlier seasons, as they ended

    static const tolvi::RecordType Type;
};
inline constexpr Kept<Ladder> ladders[] = {{"ladder"}, {"fair_ladder"}};  // by arena

constexpr bool IsRanked(GameMode mode) {
    return mode == GameMode::pvp_1v1_rank || mode == GameMode::pvp_fair;
}
constexpr size_t ArenaOf(GameMode mode) {
    return mode == GameMode::pvp_fair ? 1 : 0;
}

// Whether a rank is higher than another, or the same with more stars.
bool IsBetter(const S2C_PVPRankLevelInfo& rank, const S2C_PVPRankLevelInfo& than);

// The player's rank in the present season.
Ladder LadderOf(const Asked& asked, size_t arena);
// Also for sample players, who are better the higher their level is.
S2C_PVPRankLevelInfo RankOf(const Asked& asked, GameMode mode);

// Changes the rank after a ranked duel, and enters that into its result: a star more or less, points, and the
// reward for a star or rank that the player has reached for the first time in this season.
Messages Climb(const Asked& asked, Changes& all, GameMode mode, bool is_won, S2C_PVPBattleResult& duel);
// Undoes a duel of this player, unless he has fought another one since.
void TakeBack(Changes& all, int32_t player, GameMode mode, const S2C_PVPBattleResult& duel);
Said TellRanks(const Asked& asked);

}  // namespace game
