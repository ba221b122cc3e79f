#pragma once

#include <cstdint>
#include <string_view>

#include "engine/math/vector.h"

namespace game {

struct StageFrame;

// How an effect looks that has no art: a shape in a colour, by the words of its address. The same address
// always looks the same.
struct EffectLook {
    enum class Shape : uint8_t {
        None,   // "empty"
        Burst,  // of a hit
        Arrow,  // flies with a shaft; a burst where it hits
        Bolt,   // lightning
        Flames,
        Shards,     // ice and crystals
        Ice,        // stands around somebody as long as he is frozen
        Splinters,  // of that ice
        Ring,       // runs out over the ground
        Pillar,     // of light: somebody appears or rises
        Smoke,
        Coins,
    };
    Shape shape = Shape::None;
    engine::Color color = {};

    // The reference stays valid for the whole run. Main thread only.
    static const EffectLook& Of(std::string_view address);
};

// One moment of an effect that is being played.
struct EffectMoment {
    engine::Vec3 place;
    float size = 1;
    float part = 0;         // of its time that has passed, 0 to 1
    float turn = 0;         // in radians: no two look quite the same
    bool is_plain = false;  // fewer sparks
};
void DrawEffect(const StageFrame& frame, const EffectLook& look, const EffectMoment& moment);

}  // namespace game
