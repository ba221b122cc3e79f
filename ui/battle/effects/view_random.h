#pragma once

#include <cstdint>

#include "base/singleton.h"

// Numbers for what is only seen. Battles draw theirs from engine::SeededRandom, which is the same for all
// players.
namespace game {

// Draws from a seed that its caller keeps.
struct Randomizer {
    static int32_t next(int64_t& seed, int bits);  // 1 to 32
    static int32_t Int(int64_t& seed) { return next(seed, 32); }
    static int32_t Int(int64_t& seed, int32_t count);  // from 0 on
    static int64_t Long(int64_t& seed);
    static float Float(int64_t& seed, float min, float max);
    static int32_t Range(int64_t& seed, int32_t min, int32_t max);  // the upper one not included
    static bool Boolean(int64_t& seed) { return next(seed, 1) == 1; }
};

// Draws from a seed of its own; coarse, but quick. The upper bounds are not included.
class RandomUtils : public tolvi::WorldSingleton<RandomUtils> {
  public:
    void InitSeed(int32_t seed) { reandom_seed_ = seed; }
    float SeedRandomValue();  // 0 to 1
    int32_t NextInt(int32_t start, int32_t end);
    float NextFloat(float start, float end);

  private:
    int32_t reandom_seed_ = 0;
};

}  // namespace game
