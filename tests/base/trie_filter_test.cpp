#include "base/trie_filter.h"

#include <gtest/gtest.h>

namespace tolvi {
namespace {

TEST(TrieFilter, MasksWordsWithTheSignsInsideThem) {
    TrieFilter filter;
    for (const char* word : {"AB", "ABC", "bd", "", "!!", "坏人", "😀x"}) filter.AddKey(word);
    const struct {
        const char* text;
        const char* masked;
    } cases[] = {
        {"", ""},           {"abc", "***"},
        {"abe", "**e"},     {"a-b", "***"},
        {"a b", "***"},     {"ab!", "**!"},
        {" ab", "***"},     {"x ab", "x***"},
        {"ABD", "**D"},  // the search goes on behind the word
        {"xbdab", "x****"}, {"你是 坏-人!", "你是****!"},
        {"ＡＢ", "ＡＢ"},  // full-width letters are others
        {"!!", "!!"},       {"a", "a"},
        {"é 😀X", "*****"},  // an accented letter is a sign, a smiley two units
        {"\xFF", "\xFF"},   // no text at all
    };
    for (const auto& row : cases) {
        EXPECT_EQ(filter.Replace(row.text, '*'), row.masked);
        EXPECT_EQ(filter.HasBadWord(row.text), std::string(row.text) != row.masked) << row.text;
    }
}

}  // namespace
}  // namespace tolvi
