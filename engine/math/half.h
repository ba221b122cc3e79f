#pragma once

#include <bit>
#include <cstdint>

namespace engine {

// The 16-bit float that is nearest, as graphics cards take it. Too large becomes infinite, too small 0.
constexpr uint16_t ToHalf(float value) {
    const uint32_t bits = std::bit_cast<uint32_t>(value);
    const auto sign = static_cast<uint16_t>(bits >> 16 & 0x8000);
    const uint32_t magnitude = bits & 0x7FFFFFFF;
    if (magnitude > 0x7F800000) return sign | 0x7E00;   // not a number
    if (magnitude >= 0x477FF000) return sign | 0x7C00;  // 65520 and more
    if (magnitude < 0x38800000) {
        // Below the smallest that has all its digits: a count of 2^-24.
        const uint32_t shift = 126 - (magnitude >> 23);
        if (shift > 24) return sign;
        const uint32_t digits = (magnitude & 0x7FFFFF) | 0x800000;
        const uint32_t half = 1u << (shift - 1);
        const uint32_t even = digits >> shift & 1;
        return static_cast<uint16_t>(sign | (digits + half - 1 + even) >> shift);
    }
    const uint32_t even = magnitude >> 13 & 1;
    return static_cast<uint16_t>(sign | (magnitude - 0x38000000 + 0xFFF + even) >> 13);
}

}  // namespace engine
