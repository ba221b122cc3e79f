#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace tolvi {

// Finds forbidden words whatever their letter case, also with spaces and signs in between: "a-b" is caught by
// "AB". Only digits, Latin letters and what lies between the Japanese and the full-width characters count.
// Texts are compared and masked by their UTF-16 units.
class TrieFilter {
  public:
    // Before any search.
    void AddKey(std::string_view key);

    bool HasBadWord(std::string_view text) const;
    // Each unit of a forbidden word becomes the mask, with the signs inside and directly before it.
    std::string Replace(std::string_view text, char mask) const;

  private:
    struct Match {
        size_t begin;
        size_t end;  // equals begin when there is none
    };
    Match FindWord(std::u16string_view units, size_t from) const;

    std::unordered_map<uint64_t, int> children_;  // by node and unit
    std::vector<bool> ends_{false};               // whether a word ends at the node; the root is the first
};

}  // namespace tolvi
