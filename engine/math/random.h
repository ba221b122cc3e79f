#pragma once

#include <cstdint>
#include <random>

#include "engine/math/fixed.h"

namespace engine {

// The seeded generator (MT19937) that battles draw from: the same seed and the same draws give the same
// numbers on every machine. Copying one copies its place in the sequence.
class SeededRandom {
  public:
    explicit SeededRandom(uint32_t seed) : generator_(seed) {}

    // Lower bound included, upper bound not; in either order. Throws when they are equal.
    int32_t Range(int32_t min, int32_t max);
    // A whole number from the floor of the lower to the floor of the upper bound, in either order.
    Fixed Range(Fixed min, Fixed max);

    bool operator==(const SeededRandom& other) const { return generator_ == other.generator_; }

  private:
    // 31 bits.
    uint32_t Next() { return static_cast<uint32_t>(generator_()) >> 1; }

    std::mt19937 generator_;
};

}  // namespace engine
