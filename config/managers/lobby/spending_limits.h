#pragma once

#include <cstdint>

#include "config/managers/lookup.h"
#include "config/records/system.h"

namespace game {

// What players below an age may spend, in hundredths.
struct SpendingLimit {
    int32_t age = 0;
    int32_t in_a_month = 0, at_once = 0;

    static SpendingLimit Of(const SystemVO& setting) {
        return {setting.intvalue, ItemAt(setting.param, 0), ItemAt(setting.param, 1)};
    }
    // To who has already spent so much this month.
    bool Forbids(int64_t price, int32_t player_age, int64_t spent) const {
        return player_age < age && (in_a_month - spent < price || at_once < price);
    }
};

}  // namespace game
