#pragma once

#include <cstdint>

namespace game {

// Modes whose screens are reached from the hall and belong to scripts.
enum class EModType : int32_t {
    None = -1,
    STORY = 7,
    Endless = 9,
    TwoCoop = 18,
    Arena = 20,
    PVP = 21,
    BOSS = 22,
    Tower = 24,
    PVP2V2 = 26,
};

}  // namespace game
