#pragma once

#include <cstdint>

#include "base/ordered_map.h"
#include "net/messages/honours_records.h"
#include "tools/local_server/battles/battle_log.h"

namespace game {

// Statistics of all battles that a player has fought, even of those that the log no longer has.
struct BattleCounts {
    using Summaries = tolvi::OrderedMap<int32_t, S2C_BattleStatisticsSummary>;
    Summaries gve, endless;  // by level
    S2C_BattleStatisticsSummary duels, fair_duels, others;
    S2C_PVPSeasonInfos seasons;

    void Add(const LoggedBattle& battle, int32_t player, int32_t season);
    // Corrects a battle that was counted with the wrong result.
    void Correct(const LoggedBattle& battle, bool is_won, int32_t season);
    int64_t Wins() const;

    static const tolvi::RecordType Type;

  private:
    S2C_BattleStatisticsSummary& Of(const LoggedBattle& battle);
    S2C_PVPSeasonInfo* SeasonOf(const LoggedBattle& battle, int32_t season);
};
inline constexpr Kept<BattleCounts> battle_counts{"battle_counts"};

// The counts of sample players are made up: those of their sample log, and many more.
BattleCounts CountsOf(const Asked& asked, int32_t player);
// The number of the present season of duels.
int32_t PresentSeason(const ServerTables& tables);

}  // namespace game
