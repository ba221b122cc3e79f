#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/serialization/record_fields.h"
#include "config/constants/game_mode.h"
#include "net/messages/pvp.h"
#include "tools/local_server/game_service.h"

namespace game {

// Where a player stands among those who duel for a rank. There are two arenas, each with its own.
struct Ladder {
    S2C_PVPRankLevelInfo rank, best;  // best: of this season
    int32_t points = 0;               // a full bar of them keeps him from losing a star once
    int32_t in_a_row = 0, wins = 0;   // wins: in this season
    int32_t season = 0;               // 0: he hasn't fought yet
    std::vector<int32_t> boxes;       // that ranks of this season have brought him; in the first arena's

    static const tolvi::RecordType Type;
};
inline constexpr Kept<Ladder> ladders[] = {{"ladder"}, {"fair_ladder"}};  // by arena

constexpr bool IsRanked(GameMode mode) {
    return mode == GameMode::pvp_1v1_rank || mode == GameMode::pvp_fair;
}
constexpr size_t ArenaOf(GameMode mode) {
    return mode == GameMode::pvp_fair ? 1 : 0;
}

// As it is in the season that is played now.
Ladder LadderOf(const Asked& asked, size_t arena);
// Those of sample players, too, who are the better the longer they play.
S2C_PVPRankLevelInfo RankOf(const Asked& asked, GameMode mode);

// What a ranked duel changes, as its result tells it: a star more or less, points, and what there is for a
// star or a rank that he has for the first time in the season.
Messages Climb(const Asked& asked, GameMode mode, bool is_won, S2C_PVPBattleResult& duel);
// As if it had never been fought, unless he has fought again since.
void TakeBack(const Asked& asked, GameMode mode, const S2C_PVPBattleResult& duel);
Said TellRanks(const Asked& asked);

}  // namespace game
