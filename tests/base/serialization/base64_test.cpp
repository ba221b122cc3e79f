#include <gtest/gtest.h>
#include <random>

#include "base/serialization/base64_code.h"
#include "base/serialization/base64_utils.h"
#include "engine/core/error.h"

namespace tolvi {
namespace {

using engine::Bytes;

// Every way that this machine has, at every length, with guards behind what may be written.
TEST(Base64Untrusted, AllWaysDoTheSame) {
    std::mt19937 random(3);
    for (size_t size = 0; size < 300; ++size) {
        Bytes data(size);
        const uint32_t highest = size % 2 ? 0x7F : 0xFF;
        for (uint8_t& byte : data) byte = static_cast<uint8_t>(random() & highest);
        Bytes expected(Base64Utils::EncodedSize(size));
        EncodeBase64Plainly(data, expected.data());

        for (const Base64Code& code : Base64Codes()) {
            if (!code.runs_here) continue;
            Bytes encoded(expected.size() + 1, 0x55);
            code.encode(data, encoded.data());
            ASSERT_EQ(encoded.back(), 0x55) << size;
            encoded.pop_back();
            ASSERT_EQ(encoded, expected) << size;

            Bytes decoded(expected.size() / 4 * 3 + decoded_base64_slack);
            const DecodedBase64 answer = code.decode(encoded, decoded.data());
            ASSERT_EQ(answer.size, size);
            decoded.resize(answer.size);
            ASSERT_EQ(decoded, data);
            ASSERT_EQ(answer.is_ascii || size == 0,
                      std::all_of(data.begin(), data.end(), [](uint8_t byte) { return byte < 0x80; }));

            // One wrong character anywhere.
            if (size == 0) continue;
            const size_t at = random() % encoded.size();
            const std::string_view wrong =
                at + 2 < encoded.size() ? "=-_ \n\x80\xC1@[`{:" : "-_ \n\x80\xC1@[`{:";
            encoded[at] = static_cast<uint8_t>(wrong[random() % wrong.size()]);
            decoded.resize(expected.size() / 4 * 3 + decoded_base64_slack);
            ASSERT_EQ(code.decode(encoded, decoded.data()).size, 0u) << size << " at " << at;
        }
    }
}

TEST(Base64, TextsGoRound) {
    const Bytes encoded = Base64Utils::encode_bytes("h\u00E9ros");
    EXPECT_EQ(engine::AsText(encoded), "aMOpcm9z");
    EXPECT_EQ(Base64Utils::decode(encoded, 0, 8), "h\u00E9ros");
    EXPECT_EQ(Base64Utils::decode(encoded, 4, 4), "ros");
    EXPECT_THROW(Base64Utils::decode(encoded, 4, 5), engine::Error);
    EXPECT_THROW(Base64Utils::decode(encoded, -1, 4), engine::Error);

    std::string lines;
    for (int i = 0; i < 100; ++i) lines += "TWFu\r\n";
    EXPECT_EQ(Base64Utils::decode(engine::AsBytes(lines), 0, 600).size(), 300u);
}

}  // namespace
}  // namespace tolvi
