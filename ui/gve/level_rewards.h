#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/belongings/item_any_info.h"
#include "engine/math/big_int.h"

namespace game {

// Something that a level gives, and what for.
struct LevelReward {
    std::string title;
    std::vector<ItemAnyInfo> rewards;
    bool received = false;   // of what is given once
    bool is_double = false;  // a privilege
    int32_t index = -1;      // in a list whose rewards can be put away
    bool is_hidden = false;  // they are

    bool operator==(const LevelReward&) const = default;
};
using DifficultyFirstRewardModel = LevelReward;
using DifficultyWaveRewardModel = LevelReward;

// By the tables, and by what the player has already done there.
struct LevelRewards {
    using Rows = std::vector<LevelReward>;

    // Once: for the victory, and for coming so far.
    static Rows First(int32_t level);
    // Each time, by the last wave that was beaten. The victory stands first, and at the end again.
    static Rows Waves(int32_t level);
    // For the damage to the last boss: once, or each time.
    static Rows FinalDamage(int32_t level, bool is_first);

    // The highest damage to the last boss for which the player has been paid.
    static engine::BigInt GetFinalDamageValue(int32_t level);
};

}  // namespace game
