#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/belongings/item_any_info.h"
#include "engine/math/big_int.h"

namespace game {

// Things that a level gives, and the condition for them.
struct LevelReward {
    std::string title;
    std::vector<ItemAnyInfo> rewards;
    bool received = false;   // of what is given once
    bool is_double = false;  // a privilege
    bool has_names = false;  // below the rewards
    int32_t index = -1;      // in a list whose rewards can be put away
    bool is_hidden = false;  // the player has folded the row

    bool operator==(const LevelReward&) const = default;
};
using DifficultyFirstRewardModel = LevelReward;
using DifficultyWaveRewardModel = LevelReward;

// The rewards of a level by the tables, marked by what the player has already done.
struct LevelRewards {
    using Rows = std::vector<LevelReward>;

    // Rewards for the first time: for the victory, and for coming so far.
    static Rows First(int32_t level);
    // Rewards for each time, by the last wave that was beaten. The victory stands first, and again at the
    // end.
    static Rows Waves(int32_t level);
    // Rewards for damage to the last boss, for the first time or for each time.
    static Rows FinalDamage(int32_t level, bool is_first);

    // The highest damage to the last boss for which the player has been paid.
    static engine::BigInt GetFinalDamageValue(int32_t level);
};

}  // namespace game
