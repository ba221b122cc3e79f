#pragma once

#include <cstdint>
#include <random>

#include "engine/math/fixed.h"

namespace engine {

// The seeded generator (MT19937) that battles draw from: the same seed and the same draws give the same
// numbers on every machine. A copy goes on from the same place.
class SeededRandom {
  public:
    explicit SeededRandom(uint32_t seed) : generator_(seed) {}

    // The lower bound included, the upper one not; they may come in either order. Throws when they are equal.
    int32_t Range(int32_t min, int32_t max);
    // A whole number between the floors of the bounds, which may come in either order. The upper one is as
    // good as never drawn.
    Fixed Range(Fixed min, Fixed max);

  private:
    // The upper 31 of 32 bits.
    uint32_t Next() { return static_cast<uint32_t>(generator_()) >> 1; }

    std::mt19937 generator_;
};

}  // namespace engine
