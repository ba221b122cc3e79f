#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace test {

constexpr int voice_rate = 48000;

// Something like speech: syllables of gliding harmonics between pauses, and some hiss. The same for the same
// seed, and unlike that of any other.
std::vector<float> MadeUpVoice(double seconds, uint32_t seed);

// The mean of the squares.
double Energy(std::span<const float> samples);

// Where a piece is heard again, and how alike it is there: 1 for the same wave, however loud; 0 for another.
struct Likeness {
    size_t at = 0;
    double alike = 0;
};

// A tenth of a second is enough for a piece, if it isn't silent.
Likeness FindVoice(std::span<const float> piece, std::span<const float> heard);

}  // namespace test
