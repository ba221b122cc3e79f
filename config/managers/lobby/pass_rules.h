#pragma once

#include <cstdint>
#include <vector>

#include "config/constants/two_int.h"
#include "config/records/player.h"
#include "net/messages/recharge_records.h"

namespace game {

// How far crowns lead along the battle pass, and what can be taken there: the same for the client and the
// local server. Levels count from 0, each has a reward for everybody and one for those who have paid.
struct PassRules {
    struct BarPart {
        float fill = 0;           // of the part that belongs to a level
        bool has_marker = false;  // the player stands there
    };
    // A level is reached in the middle of its part (BattlePassConfigManager::GetStartEndExp).
    static BarPart Bar(TwoInt part, int32_t reached_at, int32_t crowns);
    // In whose part the player stands; behind the last one that counts.
    static int32_t LevelAt(const std::vector<TwoInt>& parts, int32_t crowns);

    static bool IsTaken(const S2C_BattlePassSimpleInfo& own, int32_t level, bool is_senior);
    static void Take(S2C_BattlePassSimpleInfo& own, int32_t level, bool is_senior);
    static bool CanTake(const BattlePassConfigVO& pass, const S2C_BattlePassSimpleInfo& own, int32_t level,
                        bool is_senior);
    // How many can be taken now.
    static int32_t Waiting(const BattlePassConfigVO& pass, const S2C_BattlePassSimpleInfo& own);

    // The hero whom the player has chosen for such levels; null before that.
    static const ItemRewardConfigVO* ChosenHero(const BattlePassConfigVO& pass,
                                                const S2C_BattlePassSimpleInfo& own);
    // All that the level has for those who have paid is a hero who is still to be chosen.
    static bool NeedsHero(const BattlePassConfigVO& pass, const S2C_BattlePassSimpleInfo& own, int32_t level);
};

}  // namespace game
