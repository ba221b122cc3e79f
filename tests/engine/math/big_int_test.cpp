#include "engine/math/big_int.h"

#include <gtest/gtest.h>
#include <thread>

#include "engine/core/error.h"

namespace engine {

void PrintTo(const BigInt& value, std::ostream* out) {
    *out << value.ToText();
}

namespace {

BigInt ReadBigInt(std::string_view text) {
    BigInt result;
    EXPECT_TRUE(BigInt::Parse(text, result)) << text;
    return result;
}

TEST(BigInt, CountsExactlyAcrossTheLimitOf64Bits) {
    struct Case {
        const char *a, *b, *sum, *difference, *product, *quotient, *remainder;
    };
    const Case cases[] = {
        {"7", "-2", "5", "9", "-14", "-3", "1"},
        {"-7", "2", "-5", "-9", "-14", "-3", "-1"},
        {"9223372036854775807", "2", "9223372036854775809", "9223372036854775805", "18446744073709551614",
         "4611686018427387903", "1"},
        {"-9223372036854775808", "-1", "-9223372036854775809", "-9223372036854775807", "9223372036854775808",
         "9223372036854775808", "0"},
        {"9223372036854775808", "-9223372036854775808", "0", "18446744073709551616",
         "-85070591730234615865843651857942052864", "-1", "0"},
        {"-1000000000000000000000000000000", "1000000000001", "-999999999999999998999999999999",
         "-1000000000000000001000000000001", "-1000000000001000000000000000000000000000000",
         "-999999999999000000", "-1000000"},
        {"-12345678901234567890", "98765432109876543210", "86419753208641975320", "-111111111011111111100",
         "-1219326311370217952237463801111263526900", "0", "-12345678901234567890"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(std::string(c.a) + " and " + c.b);
        const BigInt a = ReadBigInt(c.a);
        const BigInt b = ReadBigInt(c.b);
        EXPECT_EQ((a + b).ToText(), c.sum);
        EXPECT_EQ((a - b).ToText(), c.difference);
        EXPECT_EQ((a * b).ToText(), c.product);
        EXPECT_EQ((a / b).ToText(), c.quotient);
        EXPECT_EQ((a % b).ToText(), c.remainder);
        EXPECT_EQ(-(-a), a);
        // What fits into 64 bits is held in 64 bits, wherever it came from.
        EXPECT_EQ(a + b - b, a);
        EXPECT_EQ((a + b - b).FitsLong(), a.FitsLong());
    }
}

TEST(BigInt, Orders) {
    const std::vector<BigInt> ascending = {ReadBigInt("-99999999999999999999"),
                                           INT64_MIN,
                                           -1,
                                           0,
                                           5,
                                           INT64_MAX,
                                           ReadBigInt("9223372036854775808"),
                                           ReadBigInt("99999999999999999999")};
    for (size_t i = 0; i < ascending.size(); ++i) {
        for (size_t j = 0; j < ascending.size(); ++j) {
            EXPECT_EQ(ascending[i] <=> ascending[j], i <=> j);
            EXPECT_EQ(ascending[i] == ascending[j], i == j);
        }
    }
    EXPECT_TRUE(100 - ReadBigInt("99999999999999999999") < 0);
}

TEST(BigInt, RefusesWhatHasNoAnswer) {
    const BigInt large = ReadBigInt("123456789012345678901234567890");
    EXPECT_THROW(BigInt(5) / 0, Error);
    EXPECT_THROW(large % 0, Error);
    EXPECT_THROW(large.ToLong(), Error);
    EXPECT_DOUBLE_EQ(large.ToDouble(), 1.2345678901234568e29);

    BigInt untouched = 7;
    for (const char* text : {"", "-", "+", "12a", "1.5", "1 2", "--1", "0x10"}) {
        EXPECT_FALSE(BigInt::Parse(text, untouched)) << text;
    }
    EXPECT_EQ(untouched, 7);
    EXPECT_EQ(ReadBigInt("-000123456789012345678901234567890"), -large);
    EXPECT_EQ(ReadBigInt("0099"), 99);
    EXPECT_EQ(ReadBigInt(" -12\n"), -12);
}

TEST(BigIntUntrusted, BytesAreShortAndReadBackAtAnyLength) {
    const std::pair<const char*, std::vector<uint8_t>> cases[] = {
        {"0", {0x00}},
        {"-1", {0xff}},
        {"127", {0x7f}},
        {"128", {0x80, 0x00}},
        {"-128", {0x80}},
        {"-129", {0x7f, 0xff}},
        {"1000", {0xe8, 0x03}},
        {"9223372036854775807", {0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0x7f}},
        {"9223372036854775808", {0x00, 0x00, 0x00, 0x00, 0x00, 0x00, 0x00, 0x80, 0x00}},
        {"-9223372036854775808", {0x00, 0x00, 0x00, 0x00, 0x00, 0x00, 0x00, 0x80}},
        {"-9223372036854775809", {0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0x7f, 0xff}},
        {"-18446744073709551616", {0x00, 0x00, 0x00, 0x00, 0x00, 0x00, 0x00, 0x00, 0xff}},
        {"1000000000000000000000000000000",
         {0x00, 0x00, 0x00, 0x40, 0xea, 0xed, 0x74, 0x46, 0xd0, 0x9c, 0x2c, 0x9f, 0x0c}},
    };
    for (const auto& [text, bytes] : cases) {
        SCOPED_TRACE(text);
        const BigInt value = ReadBigInt(text);
        EXPECT_EQ(value.ToBytes(), bytes);
        EXPECT_EQ(value.ByteCount(), bytes.size());
        std::vector<uint8_t> padded = bytes;
        while (padded.size() < 40) {
            EXPECT_EQ(BigInt::FromBytes(padded.data(), padded.size()), value);
            padded.push_back(value < 0 ? 0xff : 0x00);
        }
    }
    EXPECT_EQ(BigInt::FromBytes(nullptr, 0), 0);
}

TEST(BigIntThreads, CopiesOutliveTheOriginal) {
    const BigInt start = ReadBigInt("123456789012345678901234567890");
    BigInt original = start;
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([copy = original, &start] {
            for (int round = 0; round < 10000; ++round) {
                const BigInt another = copy;
                ASSERT_EQ(another, start);
            }
        });
    }
    for (int round = 0; round < 10000; ++round) original += 1;
    for (std::thread& thread : threads) thread.join();
    EXPECT_EQ(original, start + 10000);
}

}  // namespace
}  // namespace engine
