#pragma once

#include <cstdint>

#include "config/records/campaign.h"

namespace game {

// What stars of the star map change outside of battles: keys of `talent_effect`, whose values are percent for
// each star that has one.
struct TalentEffects {
    static constexpr int32_t more_rewards = 1;
    static constexpr int32_t cheaper_break = 9;
    static constexpr int32_t cheaper_level = 10;
    static constexpr int32_t more_of_boss = 12;

    static int64_t PartOf(int64_t amount, const TalentEffectVO* effect, int32_t stars) {
        return effect ? amount * effect->value * stars / 100 : 0;
    }
};

}  // namespace game
