#include "base/trie_filter.h"

#include <algorithm>
#include <boost/locale/encoding_utf.hpp>
#include <locale.h>
#include <wctype.h>

namespace tolvi {

namespace {

using boost::locale::conv::utf_to_utf;

std::u16string ToUnits(std::string_view text) {
    return utf_to_utf<char16_t>(text.data(), text.data() + text.size());
}

// In upper case, or 0 when it does not count.
char16_t Significant(char16_t character) {
    static const locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    const auto unit = static_cast<char16_t>(towupper_l(character, locale));
    constexpr char16_t ranges[][2] = {{u'0', u'9'},     {u'A', u'Z'},     {0x3012, 0xFF01},
                                      {0xFF10, 0xFF19}, {0xFF21, 0xFF3A}, {0xFF41, 0xFF5A}};
    for (const auto& [first, last] : ranges) {
        if (unit >= first && unit <= last) return unit;
    }
    return 0;
}

std::u16string ToSignificant(std::u16string units) {
    std::transform(units.begin(), units.end(), units.begin(), Significant);
    return units;
}

uint64_t Edge(int node, char16_t unit) {
    return static_cast<uint64_t>(node) << 16 | unit;
}

}  // namespace

void TrieFilter::AddKey(std::string_view key) {
    int node = 0;
    for (const char16_t unit : ToSignificant(ToUnits(key))) {
        if (unit == 0) continue;
        const auto [child, is_new] = children_.try_emplace(Edge(node, unit), static_cast<int>(ends_.size()));
        if (is_new) ends_.push_back(false);
        node = child->second;
    }
    if (node != 0) ends_[node] = true;
}

bool TrieFilter::HasBadWord(std::string_view text) const {
    const Match match = FindWord(ToSignificant(ToUnits(text)), 0);
    return match.end > match.begin;
}

std::string TrieFilter::Replace(std::string_view text, char mask) const {
    std::u16string masked = ToUnits(text);
    const std::u16string units = ToSignificant(masked);
    Match match = FindWord(units, 0);
    if (match.end == match.begin) return std::string(text);
    for (; match.end > match.begin; match = FindWord(units, match.end)) {
        std::fill(masked.begin() + match.begin, masked.begin() + match.end, mask);
    }
    return utf_to_utf<char>(masked);
}

TrieFilter::Match TrieFilter::FindWord(std::u16string_view units, size_t from) const {
    while (from < units.size()) {
        const size_t first = std::min(units.find_first_not_of(u'\0', from), units.size());
        Match longest{from, from};
        int node = 0;
        for (size_t i = first; i < units.size(); ++i) {
            if (units[i] == 0) continue;
            const auto child = children_.find(Edge(node, units[i]));
            if (child == children_.end()) break;
            node = child->second;
            if (ends_[node]) longest.end = i + 1;
        }
        if (longest.end > longest.begin) return longest;
        from = first + 1;
    }
    return {from, from};
}

}  // namespace tolvi
