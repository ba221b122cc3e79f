#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/math/fixed.h"

namespace game {

// Each hero makes all others stronger, by his quality. Points come to a percentage of damage.
struct TeamBonus {
    static int32_t Of(int32_t hero);  // points of one of the player's own
    static int32_t OfAll();
    // "+0.3%"; nothing without the setting that says what a point is worth.
    static std::optional<std::string> Text(int32_t points);
    // Of 1, with at most two decimals: "12.5%".
    static std::string Percent(const engine::Fixed& share);
};

}  // namespace game
