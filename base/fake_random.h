#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/math/fixed.h"

namespace tolvi {

// The only source of chance in a battle: the same seed and the same calls give the same numbers on every
// client. It counts its draws, and each frame compares the count, so draw only where every client does, one a
// statement.
class FakeRandom {
  public:
    // Starts the battle's sequence. Drawing before that throws.
    static void SetRandomSeed(int32_t seed);

    // The lower bound included, the upper one not, in either order; the bound itself when they are equal.
    static int32_t Range(int32_t min, int32_t max);
    // A whole number between the floors of the bounds; the bound itself when they are equal.
    static engine::Fixed Range(engine::Fixed min, engine::Fixed max);

    // Whether a chance in percent came true. 100 and more is certain and draws nothing.
    static bool IsInRandom0_100(int32_t value);
    static bool IsInRandom0_100(engine::Fixed value) { return IsInRandom0_100(value.ToInt()); }

    // So many different elements of the source, which must have as many, in random order.
    static std::vector<int32_t> NoRepeatRandom(int32_t count, std::span<const int32_t> source_array);

    // Draws since the seed.
    static int32_t index();
};

}  // namespace tolvi
