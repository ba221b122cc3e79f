#pragma once

#include <array>
#include <cstdint>

namespace game {

// What differs between the huds of the modes. Each has its own beside it.
struct HudRules {
    int32_t population_command = 8;              // 0: levels come with the waves
    int32_t challenge_command = 26;              // those of two sides also want to know the wave
    std::array<int32_t, 2> boss_types = {2, 8};  // of enemies that the wave strip marks, beside final bosses
};

}  // namespace game
