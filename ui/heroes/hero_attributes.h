#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "engine/math/fixed.h"

namespace game {

// What a hero's growth comes to, as players read it.
struct HeroAttributes {
    engine::Fixed strength, agility, intelligence;
    engine::Fixed attack;  // a hit, with what the main attribute adds
    engine::Fixed energy;
    engine::Fixed critical_rate, critical_damage;  // 1 is 100%

    static HeroAttributes Of(int32_t skin, int32_t quality, int32_t level, int32_t star);
    // Whoever wears these items.
    void Wear(int32_t skin, std::span<const int32_t> equipment);
    // On the highest level of the best quality.
    static HeroAttributes Highest(int32_t skin, int32_t star);
};

}  // namespace game
