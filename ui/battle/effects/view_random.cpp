#include "ui/battle/effects/view_random.h"

#include <bit>
#include <cmath>
#include <cstdlib>

namespace game {

int32_t Randomizer::next(int64_t& seed, int bits) {
    constexpr uint64_t multiplier = 25214903917, addend = 11, mask = (uint64_t{1} << 48) - 1;
    const uint64_t drawn = (static_cast<uint64_t>(seed) * multiplier + addend) & mask;
    seed = static_cast<int64_t>(drawn);
    return static_cast<int32_t>(static_cast<uint32_t>(drawn >> (48 - bits)));
}

int32_t Randomizer::Int(int64_t& seed, int32_t count) {
    const int64_t n = std::abs(int64_t{count});
    if (std::has_single_bit(static_cast<uint64_t>(n)) || n == 0) {
        return static_cast<int32_t>((n * next(seed, 31)) >> 31);
    }
    // The last, shorter row of multiples would make its numbers likelier.
    for (;;) {
        const int64_t drawn = next(seed, 31);
        const int64_t value = drawn % n;
        if (drawn - value + (n - 1) < int64_t{1} << 31) return static_cast<int32_t>(value);
    }
}

int64_t Randomizer::Long(int64_t& seed) {
    const auto upper = static_cast<uint64_t>(int64_t{next(seed, 32)});
    return static_cast<int64_t>((upper << 32) + static_cast<uint64_t>(int64_t{next(seed, 32)}));
}

float Randomizer::Float(int64_t& seed, float min, float max) {
    constexpr int32_t steps = 10'000'000;
    return (max - min) * (static_cast<float>(Int(seed, steps)) / steps) + min;
}

int32_t Randomizer::Range(int64_t& seed, int32_t min, int32_t max) {
    return min == max ? max : min + Int(seed, max - min);
}

float RandomUtils::SeedRandomValue() {
    constexpr int32_t range = 233280;
    reandom_seed_ = static_cast<int32_t>((int64_t{reandom_seed_} * 9301 + 49297) % range);
    return static_cast<float>(reandom_seed_) / range;
}

int32_t RandomUtils::NextInt(int32_t start, int32_t end) {
    if (start == end) return end;
    return static_cast<int32_t>(std::floor(NextFloat(static_cast<float>(start), static_cast<float>(end))));
}

float RandomUtils::NextFloat(float start, float end) {
    return start == end ? end : SeedRandomValue() * (end - start) + start;
}

}  // namespace game

INSTANCE(game::RandomUtils)
