#pragma once

#include <cstdint>

namespace game {

// Effects and sounds for a hero who has grown, wherever that happened. The store has to know the new level
// already.
struct GrowthEffects {
    static void ShowLevel(int32_t skin);    // tells what the level has brought, line by line
    static void ShowBreak(int32_t skin);    // large, with him
    static void ShowQuality(int32_t skin);  // in the same way
};

}  // namespace game
