#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/math/fixed.h"

namespace game {

// Each hero makes all others stronger, by his quality. The sum of these points is a percentage of damage.
struct TeamBonus {
    static int32_t Of(int32_t hero);  // points of one of the player's own
    static int32_t OfAll();
    // The points as a percentage: "+0.3%"; nothing when the setting for their value is missing.
    static std::optional<std::string> Text(int32_t points);
    // A share as a percentage with at most two decimals: 0.125 is "12.5%".
    static std::string Percent(const engine::Fixed& share);
};

}  // namespace game
