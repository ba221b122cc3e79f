#pragma once

#include <string>

#include "config/records/shared.h"

namespace game {

struct UnlockConditions {
    // Whether the player meets it; the text says what is needed.
    static bool GetGveLevelLimitStr(const ConditionLimit& condition, std::string& text);
    // Whether the player is noble enough to see the highest noble levels.
    static bool IsShowHighVip();
};

}  // namespace game
