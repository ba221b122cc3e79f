#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "engine/math/fixed.h"

namespace game {

// The attributes that follow from a hero's growth, as players read them.
struct HeroAttributes {
    engine::Fixed strength, agility, intelligence;
    engine::Fixed attack;  // a hit, with what the main attribute adds
    engine::Fixed energy;
    engine::Fixed critical_rate, critical_damage;  // 1 is 100%

    static HeroAttributes Of(int32_t skin, int32_t quality, int32_t level, int32_t star);
    // Adds what these items give.
    void Wear(int32_t skin, std::span<const int32_t> equipment);
    // The attributes on the highest level of the best quality.
    static HeroAttributes Highest(int32_t skin, int32_t star);
    // How far he strikes, or his skill reaches if he doesn't strike; 0 if neither is told.
    static engine::Fixed RangeOf(int32_t skin);
    // 10 for a tenth.
    static int64_t Percent(const engine::Fixed& share);
};

}  // namespace game
