#include "engine/math/fixed.h"

#include <gtest/gtest.h>
#include <random>

#include "engine/math/fixed_vector.h"

// The raw values below were computed with exact integers and with 60 digits, apart from this code.

namespace engine {

void PrintTo(Fixed value, std::ostream* out) {
    *out << value.ToText() << " (raw " << value.Raw() << ')';
}

namespace {

Fixed ReadFixed(std::string_view text) {
    Fixed result = Fixed::nan;
    EXPECT_TRUE(Fixed::Parse(text, result)) << text;
    return result;
}

TEST(Fixed, ReadsDecimalsTowardZero) {
    const std::pair<const char*, int64_t> cases[] = {
        {"0.0334", 143451907},
        {"-0.0334", -143451907},
        {"1.15", 4939212390},
        {"+1.7", 7301444403},
        {"-0.1", -429496729},
        {".5", 2147483648},
        {"12.", 51539607552},
        {"2147483647.5", 9223372034707292160},
        {"0.00000000023283064365386962890625", 1},  // exactly the smallest step
        {"0.00000000023283064365386962890624", 0},
        {"0.99999999999999999999999999999999", 4294967295},
    };
    for (const auto& [text, raw] : cases) EXPECT_EQ(ReadFixed(text).Raw(), raw) << text;

    Fixed untouched = 7;
    for (const char* text : {"", "-", ".", "1.2.3", "1e5", " 1", "1,5", "--1", "0x1", "2147483648", "NaN"}) {
        EXPECT_FALSE(Fixed::Parse(text, untouched)) << text;
    }
    EXPECT_EQ(untouched, 7);
}

TEST(Fixed, WritesTheShortestTextThatReadsBack) {
    for (const char* text :
         {"0", "0.1", "-0.0334", "1.15", "-17", "99.99", "0.3333333333", "2147483647.25"}) {
        EXPECT_EQ(ReadFixed(text).ToText(), text);
    }
    std::mt19937_64 random;
    for (int i = 0; i < 10000; ++i) {
        const Fixed value = Fixed::FromRaw(static_cast<int64_t>(random()) >> (random() % 64));
        EXPECT_EQ(ReadFixed(value.ToText()), value);
    }
}

TEST(Fixed, RoundsAsPromised) {
    EXPECT_EQ((ReadFixed("0.1") * ReadFixed("0.1")).Raw(), 42949672);
    EXPECT_EQ((ReadFixed("-0.1") * ReadFixed("0.1")).Raw(), -42949673);
    EXPECT_EQ((ReadFixed("12345.678") * ReadFixed("87654.321")).Raw(), 4647807545399269966);
    EXPECT_EQ(ReadFixed("-1.5").ToInt(), -2);
    EXPECT_EQ(ReadFixed("99.9").ToLong(), 99);
    EXPECT_EQ(Floor(ReadFixed("-0.5")), -1);

    struct Division {
        const char* a;
        const char* b;
        int64_t quotient;
        int64_t remainder;
    };
    const Division divisions[] = {
        {"1", "3", 1431655765, 4294967296},
        {"-1", "3", -1431655765, -4294967296},
        {"1", "-3", -1431655765, 4294967296},
        {"30", "100", 1288490188, 128849018880},
        {"100", "0.0334", 12859183582487, 1720042},
        {"2147483647", "2147483647", 4294967296, 0},
        {"-7.5", "0.0000001", -322495525764153000, -360},
    };
    for (const auto& [a, b, quotient, remainder] : divisions) {
        EXPECT_EQ((ReadFixed(a) / ReadFixed(b)).Raw(), quotient) << a << " / " << b;
        EXPECT_EQ((ReadFixed(a) % ReadFixed(b)).Raw(), remainder) << a << " % " << b;
    }
}

TEST(Fixed, AnswersWhatHasNoAnswer) {
    const Fixed step = Fixed::FromRaw(1);
    EXPECT_EQ(Fixed(5) / 0, Fixed::infinity);
    EXPECT_EQ(Fixed(-5) / 0, -Fixed::infinity);
    EXPECT_EQ(Fixed(0) / 0, Fixed::nan);
    EXPECT_EQ(Fixed(5) % 0, Fixed::nan);
    EXPECT_EQ(Fixed(100'000) / step, Fixed::infinity);
    EXPECT_EQ(Fixed::nan / -1, Fixed::infinity);
    EXPECT_EQ(Fixed::nan % -1, 0);
    EXPECT_EQ(Fixed::nan / -step, Fixed::infinity);
    EXPECT_EQ(Fixed::nan % -step, 0);
    EXPECT_EQ(Sqrt(-step), Fixed::nan);
    EXPECT_EQ(Pow(-2, ReadFixed("0.5")), Fixed::nan);
    EXPECT_EQ(Pow(0, -1), Fixed::infinity);
    EXPECT_EQ(Pow(-10, 11), -Fixed::infinity);
    EXPECT_EQ(Pow(10, ReadFixed("9.5")), Fixed::infinity);
    EXPECT_EQ(Hypot(Fixed::highest, Fixed::highest), Fixed::infinity);
    EXPECT_EQ(Fixed::lowest.Raw(), INT64_MIN + 2);
}

TEST(Fixed, TakesRoots) {
    const std::pair<const char*, int64_t> cases[] = {
        {"0", 0},
        {"4", 8589934592},
        {"2", 6074000999},
        {"0.0334", 784933913},
        {"12345.6789", 477218586273},
        {"2147483647", 199032864720089},
        {"0.00000001", 424721},
    };
    for (const auto& [text, raw] : cases) EXPECT_EQ(Sqrt(ReadFixed(text)).Raw(), raw) << text;

    __extension__ using Wide = unsigned __int128;
    std::mt19937_64 random;
    for (int i = 0; i < 100'000; ++i) {
        const uint64_t raw = random() >> (random() % 62 + 1);
        const auto root = static_cast<uint64_t>(Sqrt(Fixed::FromRaw(static_cast<int64_t>(raw))).Raw());
        ASSERT_LE(Wide{root} * root, Wide{raw} << 32) << raw;
        ASSERT_GT(Wide{root + 1} * (root + 1), Wide{raw} << 32) << raw;
    }
}

TEST(Fixed, KnowsAngles) {
    struct Angle {
        const char* angle;
        int64_t sine;
        int64_t cosine;
    };
    const Angle angles[] = {
        {"0", 0, 4294967296},
        {"0.5", 2059117009, 3769188403},
        {"1", 3614090360, 2320580734},
        {"1.5707963267", 4294967296, 1},
        {"2", 3905402711, -1787337053},
        {"3", 606105819, -4251985396},
        {"-1", -3614090360, 2320580734},
        {"-4.5", 4198459886, -905361065},
        {"10", -2336552880, -3603784776},
        {"100.25", -1190920800, 4126554461},
        {"-12345.678", 3024006217, 3049939421},
    };
    for (const auto& [angle, sine, cosine] : angles) {
        EXPECT_EQ(Sin(ReadFixed(angle)).Raw(), sine) << angle;
        EXPECT_EQ(Cos(ReadFixed(angle)).Raw(), cosine) << angle;
    }

    struct Direction {
        const char* y;
        const char* x;
        int64_t angle;
    };
    const Direction directions[] = {
        {"0", "0", 0},
        {"0", "1", 0},
        {"1", "1", 3373259426},
        {"1", "0", Fixed::half_pi.Raw()},
        {"1", "-1", 10119778278},
        {"0", "-1", Fixed::pi.Raw()},
        {"-1", "-1", -10119778278},
        {"-1", "0", -Fixed::half_pi.Raw()},
        {"0.25", "7", 153326521},
        {"-1000", "0.001", -6746514557},
        {"123.456", "654.321", 800950121},
    };
    for (const auto& [y, x, angle] : directions) {
        EXPECT_EQ(Atan2(ReadFixed(y), ReadFixed(x)).Raw(), angle) << y << ' ' << x;
    }
    EXPECT_EQ(Fixed(180) * Fixed::degree, Fixed::FromRaw(13493037600));
}

TEST(Fixed, RaisesToPowers) {
    struct Power {
        const char* base;
        const char* exponent;
        int64_t result;
    };
    const Power powers[] = {
        {"-3", "3", -115964116992},
        {"46340", "2", 46340LL * 46340 << 32},
        {"7.5", "0", 4294967296},
        {"0", "0", 4294967296},
        {"0", "0.5", 0},
        {"2", "-1", 2147483648},
        {"2", "0.5", 6074001000},
        {"2", "0.25", 5107605667},
        {"2", "-2.5", 759250125},
        {"10", "-3", 4294967},
        {"9", "0.5", 12884901888},
        {"0.3", "1.7", 554709998},
    };
    for (const auto& [base, exponent, result] : powers) {
        EXPECT_EQ(Pow(ReadFixed(base), ReadFixed(exponent)).Raw(), result) << base << " ^ " << exponent;
    }
}

TEST(FixedVector, KnowsLengthsAndDirections) {
    EXPECT_EQ(Length(FixedVec2{3, -4}), 5);
    EXPECT_EQ(Length(FixedVec3{ReadFixed("0.1"), ReadFixed("0.2"), ReadFixed("0.3")}).Raw(), 1607029609);
    EXPECT_EQ(Distance(FixedVec3{60000, -70000, 80000}, FixedVec3()).Raw(), 524267571663813);
    EXPECT_EQ(SquaredDistance(FixedVec2{1, 2}, FixedVec2{4, -2}), 25);
    EXPECT_EQ(Normalized(FixedVec3{0, -20, 0}), (FixedVec3{0, -1, 0}));
    EXPECT_EQ(Normalized(FixedVec2{3, 4}), (FixedVec2{ReadFixed("0.6"), ReadFixed("0.8")}));
    EXPECT_EQ(Normalized(FixedVec3()), FixedVec3());
}

// Whatever the compiler and its options: a battle ends the same everywhere.
TEST(Fixed, CountsTheSameInEveryBuild) {
    std::mt19937_64 random;
    uint64_t digest = 0;
    for (int i = 0; i < 100'000; ++i) {
        const Fixed a = Fixed::FromRaw(static_cast<int64_t>(random()) >> (random() % 64));
        const Fixed b = Fixed::FromRaw(static_cast<int64_t>(random()) >> (random() % 64));
        for (const Fixed result :
             {a * b, a / b, a % b, Sqrt(a), Hypot(a, b), Sin(a), Cos(a), Atan2(a, b), Pow(Abs(a), b % 8)}) {
            digest = (digest ^ static_cast<uint64_t>(result.Raw())) * 1099511628211U;
        }
    }
    EXPECT_EQ(digest, 15340517283891450278U);
}

}  // namespace
}  // namespace engine
