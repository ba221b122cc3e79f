/*
 * Lays out texts with TextBlock and checks where lines break, what is cut off, which colours the
 * tags give and how wide characters are. LinesOf turns a block's lines back into strings, so that
 * the expected breaks can be written as text. Offsets and ShownBytes count UTF-8 bytes, three for
 * each Chinese character used here, while a line's first and count are indexes into Characters().
 */
#include "engine/render/text_block.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

// The characters of each line, by where they begin in the text.
std::vector<std::string> LinesOf(std::string_view text, const TextBlock& block) {
    std::vector<std::string> lines;
    for (const TextBlock::Line& line : block.Lines()) {
        // Added before any character is looked at, so a line without characters still counts, as
        // an empty string.
        std::string& shown = lines.emplace_back();
        for (int i = line.first; i < line.first + line.count; ++i) {
            const size_t begin = block.Characters()[i].byte;
            // A character knows only its first byte. The bytes that continue it all look like
            // 10xxxxxx in UTF-8, so the end is the next byte that does not.
            size_t end = begin + 1;
            while (end < text.size() && (text[end] & 0xC0) == 0x80) ++end;
            shown += text.substr(begin, end - begin);
        }
    }
    return lines;
}

TEST(TextBlock, LinesEndWhereTheyMay) {
    // 16 pixels are one Chinese character.
    struct Case {
        std::string text;
        float characters;
        std::vector<std::string> lines;
    };
    // A closing mark may not begin a line and an opening one may not end it: at two characters a
    // line, 守护 would fit, but 护 moves down to stay with its comma. A line break at the end opens
    // one more, empty line, and a character wider than the line still gets one.
    const Case cases[] = {
        {"守护远征", 2, {"守护", "远征"}},
        {"守护，远征", 2, {"守", "护，", "远征"}},
        {"守护（远征）", 3, {"守护", "（远", "征）"}},
        {"one two", 3, {"one ", "two"}},
        {"一\n\n二\n", 9, {"一", "", "二", ""}},
        {"a\r\nb", 9, {"a", "b"}},
        {"WWWWWWWW", 3, {"WWW", "WWW", "WW"}},
        {"字", 0.1f, {"字"}},
        {"", 5, {""}},
        // No sentence ends alone, unless what could join it is too long.
        {"英雄上阵后二十秒内攻击力提高三十点。", 16, {"英雄上阵后二十秒内攻击力提", "高三十点。"}},
        {"英雄上阵后二十秒内攻击力提高三十点", 16, {"英雄上阵后二十秒内攻击力提高三十", "点"}},
        {"iiiiii WWWWWWWW字字。", 9.4f, {"iiiiii WWWWWWWW", "字字。"}},
    };
    for (const Case& one : cases) {
        // The extra pixel keeps rounding from pushing out the last character: 2 characters make 33
        // pixels, enough for 32 but not for 48.
        const TextBlock block(one.text, {.size = 16}, {.width = one.characters * 16 + 1});
        EXPECT_EQ(LinesOf(one.text, block), one.lines) << one.text;
        EXPECT_EQ(block.ShownBytes(), one.text.size());
        EXPECT_FLOAT_EQ(block.Size().y, static_cast<float>(one.lines.size()) * 24);
    }
}

TEST(TextBlock, WhatFindsNoRoomIsCutOff) {
    const std::string name = "一二三四五六";
    // 81 pixels hold four characters of 20. The ellipsis takes the fourth place, which leaves
    // three characters, or 9 bytes, though the line counts 4.
    const TextBlock cut(name, {.size = 20}, {.width = 81, .lines = 1});
    EXPECT_EQ(cut.ShownBytes(), 9u) << "three characters and the ellipsis";
    EXPECT_EQ(cut.Lines()[0].count, 4);
    EXPECT_LE(cut.Size().x, 81);

    const TextBlock hard(name, {.size = 20}, {.width = 81, .lines = 1, .ellipsis = false});
    EXPECT_EQ(hard.ShownBytes(), 12u);
    // Six characters need exactly 120, so a text as wide as the limit still fits.
    const TextBlock fits(name, {.size = 20}, {.width = 120, .lines = 1});
    EXPECT_EQ(fits.ShownBytes(), name.size());
    // Two lines of three make six places; the ellipsis takes one, and five characters are 15
    // bytes.
    const TextBlock lines("一二三四五六七八九十", {.size = 20}, {.width = 61, .lines = 2});
    EXPECT_EQ(lines.Lines().size(), 2u);
    EXPECT_EQ(lines.ShownBytes(), 15u);
    EXPECT_EQ(TextBlock("一二\n三", {.size = 20}, {.width = 61, .lines = 1}).ShownBytes(), 6u);
}

TEST(TextBlock, WhatIsLeftOutMovesNothing) {
    const std::string text = "one two three";
    TextBlock block(text, {.size = 16}, {.width = 90});
    const std::vector<TextBlock::Line> whole = block.Lines();
    ASSERT_EQ(LinesOf(text, block), (std::vector<std::string>{"one two ", "three"}));
    // The first line holds 8 bytes, so only the "t" of the second is left. Its width remains that
    // of "three".
    block.CutAt(9);
    EXPECT_EQ(LinesOf(text, block), (std::vector<std::string>{"one two ", "t"}));
    EXPECT_EQ(block.Lines()[1].width, whole[1].width) << "in the middle, too, it begins where it did";
    block.CutAt(2);
    EXPECT_EQ(LinesOf(text, block), (std::vector<std::string>{"on", ""}));
}

TEST(TextBlock, ColorTagsColor) {
    const TextStyle style = {.size = 16, .color = {1, 1, 1, 0.5f}};
    const std::string text = "a<color=#ff0000>b<color=#00FF00>c</color>d</color>e";
    const TextBlock block(text, style);
    ASSERT_EQ(block.Characters().size(), 5u);
    // An inner tag covers the outer one until it closes, and the alpha of 0.5 comes from the style
    // throughout.
    const Color expected[] = {
        {1, 1, 1, 0.5f}, {1, 0, 0, 0.5f}, {0, 1, 0, 0.5f}, {1, 0, 0, 0.5f}, {1, 1, 1, 0.5f}};
    for (size_t i = 0; i < 5; ++i) EXPECT_EQ(block.Characters()[i].color, expected[i]) << i;

    // What is no such tag stands as typed.
    for (const std::string typed :
         {"<b>x", "</color>", "<color=red>", "<color=#12345>", "<color=#1234567>", "<color=#12", "a<"}) {
        EXPECT_EQ(TextBlock(typed, style).Characters().size(), typed.size()) << typed;
    }
    TextStyle plain = style;
    plain.markup = Markup::None;
    EXPECT_EQ(TextBlock(text, plain).Characters().size(), text.size());
}

TEST(TextBlockUntrusted, BrokenAndUnknownCharactersHaveAPlace) {
    const float box = TextWidth("\U00050000", {.size = 20});
    EXPECT_GT(box, 10);
    EXPECT_LT(box, 24);
    // In turn: a byte that UTF-8 never uses, a character of three and one of four bytes cut short,
    // an overlong zero and half of a surrogate pair.
    for (const std::string_view broken : {"\xFF", "\xE4\xB8", "\xF0\x9F\x98", "\xC0\x80", "\xED\xA0\x80"}) {
        EXPECT_GT(TextWidth(broken, {.size = 20}), 0) << broken.size();
    }
    // Joiners and variants steer others and take no room.
    EXPECT_EQ(TextWidth("\u200D\uFE0F\u200B", {.size = 20}), 0);
}

TEST(TextBlock, OtherFontsHaveWhatTheFirstLacks) {
    constexpr const char* first = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";
    constexpr const char* missing[] = {"/nowhere/none.ttf"};
    Font alone(first, missing);
    // The width of the box drawn for a missing character serves as the sign that a font lacks it.
    const float box = alone.Advance(U'\U00050000', 20);
    for (const char32_t character : {U'א', U'ع', U'😀'}) {
        EXPECT_EQ(alone.Advance(character, 20), box) << static_cast<uint32_t>(character);
        EXPECT_NE(Font::Shared().Advance(character, 20), box) << static_cast<uint32_t>(character);
    }
}

TEST(TextBlock, WidthsGrowWithTheSize) {
    EXPECT_FLOAT_EQ(TextWidth("守护者", {.size = 20}), 60);
    EXPECT_NEAR(TextWidth("Ranked 1v1", {.size = 28}), 2 * TextWidth("Ranked 1v1", {.size = 14}), 1);
}

}  // namespace
}  // namespace engine
