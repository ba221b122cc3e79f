/*
 * Encodes random and fixed bytes as Base64 and decodes them again. Decode writes to a bare pointer
 * and answers 0 for wrong input, a line break included. In contrast, decode works on a range of
 * the input, skips line breaks and throws when the range does not fit.
 */
#include <gtest/gtest.h>
#include <random>

#include "base/serialization/base64_utils.h"
#include "engine/core/error.h"

namespace tolvi {
namespace {

using engine::Bytes;

// At every length, with a guard behind what may be written.
TEST(Base64Untrusted, OnlyBase64ComesBack) {
    std::mt19937 random(3);
    // Sizes start at 1, since 0 is also the answer to wrong input.
    for (size_t size = 1; size < 100; ++size) {
        std::string data(size, 0);
        for (char& byte : data) byte = static_cast<char>(random());
        Bytes encoded = Base64Utils::encode_bytes(data);

        // Four characters give at most three bytes; the one byte beyond them must keep its 0x55.
        Bytes decoded(encoded.size() / 4 * 3 + 1, 0x55);
        ASSERT_EQ(Base64Utils::Decode(encoded, decoded.data()), size);
        ASSERT_EQ(decoded.back(), 0x55) << size;
        ASSERT_EQ(engine::AsText(decoded).substr(0, size), data);

        // One wrong character anywhere.
        const size_t at = random() % encoded.size();
        // In the last two places = may be proper padding, so it is tried only before them.
        const std::string_view wrong = at + 2 < encoded.size() ? "=-_ \n\x80\xC1@[`{:" : "-_ \n\x80\xC1@[`{:";
        encoded[at] = static_cast<uint8_t>(wrong[random() % wrong.size()]);
        ASSERT_EQ(Base64Utils::Decode(encoded, decoded.data()), 0u) << size << " at " << at;
    }
}

TEST(Base64, TextsGoRound) {
    const Bytes encoded = Base64Utils::encode_bytes("h\u00E9ros");
    // The accented letter counts as its two UTF-8 bytes C3 A9, so six bytes make eight characters.
    EXPECT_EQ(engine::AsText(encoded), "aMOpcm9z");
    EXPECT_EQ(engine::AsText(Base64Utils::encode_bytes("\xFB\xFF\xFE~")), "+//+fg==");
    EXPECT_EQ(Base64Utils::decode(encoded, 0, 8), "h\u00E9ros");
    EXPECT_EQ(Base64Utils::decode(encoded, 4, 4), "ros");
    EXPECT_THROW(Base64Utils::decode(encoded, 4, 5), engine::Error);
    EXPECT_THROW(Base64Utils::decode(encoded, -1, 4), engine::Error);

    std::string lines;
    // Four letters and a line break make three bytes, so 600 characters give 300.
    for (int i = 0; i < 100; ++i) lines += "TWFu\r\n";
    EXPECT_EQ(Base64Utils::decode(engine::AsBytes(lines), 0, 600).size(), 300u);
}

}  // namespace
}  // namespace tolvi
