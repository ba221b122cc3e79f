#pragma once

#include <cstdint>

namespace game {

// What players see and hear when a hero has grown, wherever he was raised. The store knows the new level.
struct GrowthEffects {
    // What it has brought, line by line; while levels run up, only how much harder he hits.
    static void ShowLevel(int32_t skin, bool is_running);
    static void ShowBreak(int32_t skin);    // large, with him
    static void ShowQuality(int32_t skin);  // the same
};

}  // namespace game
