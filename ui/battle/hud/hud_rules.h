#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "battle/commands/heroes/hero_shop_commands.h"

namespace game {

// What differs between the huds of the modes. Each mode has its rules beside its hud.
struct HudRules {
    std::optional<CommandCode<void()>> population_command = command::population_level_up;
    // Room for more heroes comes with the waves: nobody buys it.
    bool has_population_of_waves = false;
    // Where two sides fight, challenges are called for a wave.
    std::optional<CommandCode<void(int32_t type, int32_t wave)>> challenge_of_wave = {};
    // Perks come after some of the waves. A siege offers them for its cities.
    bool has_perks_of_waves = true;
    std::array<int32_t, 2> boss_types = {2, 8};  // of enemies that the wave strip marks, beside final bosses
};

}  // namespace game
