#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace tolvi {

// Servers send sets of small numbers as bits: number n is bit n % 32 of word n / 32.
inline bool HasNumber(const std::vector<int32_t>& words, int32_t number) {
    const size_t word = static_cast<size_t>(number) / 32;
    return number >= 0 && word < words.size() && (static_cast<uint32_t>(words[word]) >> (number % 32)) & 1;
}
inline void AddNumber(std::vector<int32_t>& words, int32_t number) {
    if (number < 0) return;
    const size_t word = static_cast<size_t>(number) / 32;
    if (word >= words.size()) words.resize(word + 1);
    words[word] = static_cast<int32_t>(static_cast<uint32_t>(words[word]) | (1u << (number % 32)));
}

}  // namespace tolvi
