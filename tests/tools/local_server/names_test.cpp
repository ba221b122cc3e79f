#include "tools/local_server/names.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(Names, AreShortAndCanBeTyped) {
    const struct {
        std::string_view written, kept;
    } cases[] = {{"anna", "anna"},
                 {" \t安 娜\n\u3000 ", "安 娜"},
                 {"\U0001F3F0\U0001F3F0", "\U0001F3F0\U0001F3F0"},
                 {"\U0001F3F0\U0001F3F0\U0001F3F0", ""},
                 {"annas", ""},
                 {" \u3000 ", ""},
                 {"", ""},
                 {"a\nb", ""},
                 {"an\u200Bna\u00A0", "anna"},
                 {"\u3164\U000E0041", ""},
                 {"a\xFF", ""}};
    for (const auto& [written, kept] : cases) EXPECT_EQ(NameIn(written, 4), kept) << written;
}

TEST(Names, AreFoundByAPartWithoutRegardToCapitals) {
    for (const std::string_view part : {"duo", "UO", "长夜"})
        EXPECT_TRUE(HasInName("Duo长夜灯", part)) << part;
    for (const std::string_view part : {"", "dou", "Duo长夜灯!"})
        EXPECT_FALSE(HasInName("Duo长夜灯", part)) << part;
}

}  // namespace
}  // namespace game
