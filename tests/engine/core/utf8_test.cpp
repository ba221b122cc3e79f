/*
 * Checks the repair, the recognition and the counting of UTF-8 text, from a table of texts with
 * their repaired forms.
 */
#include "engine/core/utf8.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Utf8, ReplacesWhatIsNoCharacter) {
    // A sequence that begins well and is cut short becomes one replacement, however many bytes it
    // had. Where the second byte can never follow the first, as A0 after ED, each byte gets its
    // own.
    struct {
        const char* text;
        const char* repaired;
    } cases[] = {
        {"", ""},
        {"few", "few"},
        {"twelve bytes", "twelve bytes"},
        {"\u9F99\u9A91\u58EB\u963F\u5C14 S1", "\u9F99\u9A91\u58EB\u963F\u5C14 S1"},
        {"\u9F99\u9A91\u58EB\xE9\x98 and more", "\u9F99\u9A91\u58EB\uFFFD and more"},
        {"\u9F99\xED\xA0\x80\u58EB", "\u9F99\uFFFD\uFFFD\uFFFD\u58EB"},
        {"h\u00E9ros, \u82F1\u96C4, \U0001F3F0", "h\u00E9ros, \u82F1\u96C4, \U0001F3F0"},
        {"a\x80z", "a\uFFFDz"},                                // nothing to continue
        {"a\xE8\x8Bz", "a\uFFFDz"},                            // cut short: one replacement
        {"eight or more\xE8", "eight or more\uFFFD"},          // at the end
        {"\xC0\xAF", "\uFFFD\uFFFD"},                          // overlong
        {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"},                // half of a surrogate pair
        {"\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},      // beyond the last character
        {"\xF0\x9F\x8F\xF0\x9F\x8F\xB0", "\uFFFD\U0001F3F0"},  // cut short, then whole
    };
    for (const auto& [text, repaired] : cases) {
        EXPECT_EQ(RepairUtf8(text), repaired);
        // A text is valid exactly when its repair changes nothing, so the table needs no third
        // column.
        EXPECT_EQ(IsUtf8(text), std::string_view(text) == repaired) << repaired;
    }
}

TEST(Utf8, CountsUtf16Units) {
    EXPECT_EQ(Utf16Units(""), 0u);
    // The last character lies beyond U+FFFF and takes two units: 6 + 2 + 1 + 2 is 11.
    EXPECT_EQ(Utf16Units("h\u00E9ros \u82F1\u96C4 \U0001F3F0"), 11u);
}

}  // namespace
}  // namespace engine
