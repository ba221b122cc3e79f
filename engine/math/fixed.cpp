#include "engine/math/fixed.h"

#include <array>
#include <bit>

#include "engine/core/error.h"
#include "engine/core/text.h"

namespace engine {

namespace {

__extension__ using Wide = __int128;
__extension__ using UnsignedWide = unsigned __int128;

uint64_t Magnitude(Fixed value) {
    const auto raw = static_cast<uint64_t>(value.Raw());
    return value < 0 ? -raw : raw;
}

Fixed WithSign(bool negative, uint64_t magnitude) {
    const auto raw = static_cast<int64_t>(std::min<uint64_t>(magnitude, INT64_MAX));
    return Fixed::FromRaw(negative ? -raw : raw);
}

// The quotient must fit: the compilers' own division of 128 bits does not know that, and takes twice as long.
uint64_t Divide(UnsignedWide dividend, uint64_t divisor) {
#ifdef __x86_64__
    auto low = static_cast<uint64_t>(dividend);
    auto high = static_cast<uint64_t>(dividend >> 64);
    __asm__("divq %2" : "+a"(low), "+d"(high) : "r"(divisor) : "cc");
    return low;
#else
    return static_cast<uint64_t>(dividend / divisor);
#endif
}

// Below, "parts" are numbers with 62 fraction bits.
constexpr int64_t one = int64_t{1} << 62;

int64_t MultiplyParts(int64_t a, int64_t b) {
    return static_cast<int64_t>((Wide{a} * b) >> 62);
}

Fixed RoundParts(int64_t parts) {
    return Fixed::FromRaw((parts + (int64_t{1} << 29)) >> 30);
}

// The coefficients start with that of the highest power.
template <size_t Size>
int64_t Polynomial(const std::array<int64_t, Size>& coefficients, int64_t x) {
    int64_t sum = 0;
    for (const int64_t coefficient : coefficients) sum = MultiplyParts(sum, x) + coefficient;
    return sum;
}

}  // namespace

bool Fixed::Parse(std::string_view text, Fixed& result) {
    const bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);
    const size_t point = std::min(text.find('.'), text.size());
    const std::string_view whole = text.substr(0, point);
    const std::string_view fraction = text.substr(std::min(point + 1, text.size()));
    if (whole.empty() && fraction.empty()) return false;

    uint64_t units = 0;
    for (const char digit : whole) {
        if (digit < '0' || digit > '9') return false;
        units = units * 10 + static_cast<uint64_t>(digit - '0');
        if (units > INT32_MAX) return false;
    }
    // From the last digit to the first: so the rounding of each step cannot reach the result.
    uint64_t rest = 0;
    for (auto digit = fraction.rbegin(); digit != fraction.rend(); ++digit) {
        if (*digit < '0' || *digit > '9') return false;
        rest = ((static_cast<uint64_t>(*digit - '0') << fraction_bits) + rest) / 10;
    }
    result = WithSign(negative, units << fraction_bits | rest);
    return true;
}

Fixed Fixed::Of(std::string_view text) {
    Fixed result;
    if (!Parse(text, result)) Throw(ErrorKind::Format, Concat("Not a number: ", text));
    return result;
}

std::string Fixed::ToText() const {
    if (*this == nan) return "NaN";
    const uint64_t magnitude = Magnitude(*this);
    if (magnitude == INT64_MAX) return *this < 0 ? "-Infinity" : "Infinity";
    const uint64_t fraction = magnitude & UINT32_MAX;
    std::string text = Concat(*this < 0 ? "-" : "", magnitude >> fraction_bits);
    if (fraction == 0) return text;
    // One digit more until the next decimal above still means this number; ten always do.
    uint64_t power = 1;
    uint64_t digits = 0;
    do {
        power *= 10;
        digits = static_cast<uint64_t>((UnsignedWide{fraction} * power + UINT32_MAX) >> fraction_bits);
    } while (UnsignedWide{digits} << fraction_bits >= UnsignedWide{fraction + 1} * power);
    text += '.';
    while (power /= 10) text += static_cast<char>('0' + digits / power % 10);
    return text;
}

Fixed operator/(Fixed a, Fixed b) {
    const uint64_t dividend = Magnitude(a);
    const uint64_t divisor = Magnitude(b);
    const bool negative = (a < 0) != (b < 0);
    if (dividend >> Fixed::fraction_bits < divisor) [[likely]] {
        return WithSign(negative, Divide(UnsignedWide{dividend} << Fixed::fraction_bits, divisor));
    }
    return a == 0 ? Fixed::nan : WithSign(negative, INT64_MAX);
}

Fixed operator%(Fixed a, Fixed b) {
    return b == 0 ? Fixed::nan : WithSign(a < 0, Magnitude(a) % Magnitude(b));
}

namespace {

// The first eight binary digits of the root, by the first eight of the square.
constexpr auto first_digits = [] {
    std::array<uint8_t, 256> roots{};
    uint32_t root = 0;
    for (uint32_t square = 64; square < 256; ++square) {
        while ((root + 1) * (root + 1) <= square * 256 + 128) ++root;
        roots[square] = static_cast<uint8_t>(root);
    }
    return roots;
}();

// The root of a number below 2^126.
uint64_t Root(UnsignedWide square) {
    if (square == 0) return 0;
    const auto high = static_cast<uint64_t>(square >> 64);
    const int zeros = high ? std::countl_zero(high) : 64 + std::countl_zero(static_cast<uint64_t>(square));
    const int shift = (zeros - 2) / 2;
    square <<= 2 * shift;
    // Each step of Heron's rule doubles the number of right digits.
    uint64_t root = uint64_t{first_digits[static_cast<size_t>(square >> 118)]} << 8;
    root = (root + static_cast<uint32_t>(square >> 94) / static_cast<uint32_t>(root)) / 2 << 16;
    root = (root + static_cast<uint64_t>(square >> 62) / root) / 2 << 31;
    root = (root + Divide(square, root)) / 2;
    while (UnsignedWide{root} * root > square) --root;
    return root >> shift;
}

}  // namespace

Fixed Sqrt(Fixed value) {
    if (value < 0) return Fixed::nan;
    return WithSign(false, Root(UnsignedWide{Magnitude(value)} << Fixed::fraction_bits));
}

Fixed Hypot(Fixed x, Fixed y, Fixed z) {
    const auto square = [](Fixed a) { return static_cast<UnsignedWide>(Wide{a.Raw()} * a.Raw()); };
    const UnsignedWide sum = square(x) + square(y) + square(z);
    return sum >> 126 ? Fixed::infinity : WithSign(false, Root(sum));
}

namespace {

// Chebyshev fits over 0 to 1, off by less than 2^-38: sin(x pi/2) / x and atan(x) / x by the square of x.
constexpr std::array<int64_t, 7> sine = {251915648355,       -16582266150087,    739894533338317,
                                         -21590776650954710, 367517369658984175, -2978983596839874834,
                                         7244019458076758112};
constexpr std::array<int64_t, 14> arc_tangent = {
    -1229484564587693,   9974128797391776,    -38009054506423274,   91945226371157877,   -162643655235315259,
    232685281439475827,  -293584185572268810, 351145311835506510,   -418593464715264272, 512331954605036385,
    -658806667096653644, 922336988798666984,  -1537228669541581992, 4611686018419071743};

Fixed SineOfParts(int64_t quarter_turns) {
    // Behind the first quarter, forwards or backwards, the sine comes back the way it went.
    const bool beyond = quarter_turns > one || quarter_turns < -one;
    const int64_t x = beyond ? INT64_MIN - quarter_turns : quarter_turns;
    return RoundParts(MultiplyParts(Polynomial(sine, MultiplyParts(x, x)), x));
}

// Four quarter turns are 2^64 parts: full turns drop out by themselves.
int64_t QuarterTurns(Fixed angle) {
    constexpr int64_t parts_a_radian = 2935890503282001226;
    return static_cast<int64_t>((Wide{angle.Raw()} * parts_a_radian) >> Fixed::fraction_bits);
}

}  // namespace

Fixed Sin(Fixed angle) {
    return SineOfParts(QuarterTurns(angle));
}

Fixed Cos(Fixed angle) {
    return SineOfParts(QuarterTurns(angle) + one);
}

Fixed Atan2(Fixed y, Fixed x) {
    const uint64_t height = Magnitude(y);
    const uint64_t width = Magnitude(x);
    if (height == 0 && width == 0) return 0;
    const auto slope =
        static_cast<int64_t>(Divide(UnsignedWide{std::min(height, width)} << 62, std::max(height, width)));
    Fixed angle = RoundParts(MultiplyParts(Polynomial(arc_tangent, MultiplyParts(slope, slope)), slope));
    if (height > width) angle = Fixed::half_pi - angle;
    if (x < 0) angle = Fixed::pi - angle;
    return y < 0 ? -angle : angle;
}

namespace {

// Logarithms have 56 fraction bits.
constexpr int logarithm_bits = 56;

int64_t Log2(uint64_t raw) {
    const int zeros = std::countl_zero(raw);
    uint64_t mantissa = raw << zeros;  // from 1 to 2, with 63 fraction bits
    int64_t logarithm = 63 - Fixed::fraction_bits - zeros;
    for (int i = 0; i < logarithm_bits; ++i) {
        const UnsignedWide square = UnsignedWide{mantissa} * mantissa;
        const auto digit = static_cast<int>(square >> 127);
        mantissa = static_cast<uint64_t>(square >> (63 + digit));
        logarithm = logarithm * 2 + digit;
    }
    return logarithm;
}

uint64_t Exp2(Wide logarithm) {
    const auto whole = static_cast<int64_t>(logarithm >> logarithm_bits);
    if (whole >= 31) return INT64_MAX;
    if (whole < -33) return 0;
    // The series of e to the power x.
    constexpr int64_t ln2 = 3196577161300663915;
    const auto fraction = static_cast<int64_t>(logarithm) & ((int64_t{1} << logarithm_bits) - 1);
    const int64_t x = MultiplyParts(fraction << (62 - logarithm_bits), ln2);
    int64_t sum = one;
    for (int64_t term = x, i = 2; term > 0; ++i) {
        sum += term;
        term = MultiplyParts(term, x) / i;
    }
    const auto doubled =
        static_cast<uint64_t>((UnsignedWide{static_cast<uint64_t>(sum)} << (whole + 33)) >> 62);
    return (doubled + 1) / 2;
}

uint64_t WholePower(uint64_t base, int64_t exponent) {
    const auto multiply = [](uint64_t a, uint64_t b) {
        return static_cast<uint64_t>(
            std::min<UnsignedWide>((UnsignedWide{a} * b) >> Fixed::fraction_bits, INT64_MAX));
    };
    uint64_t power = uint64_t{1} << Fixed::fraction_bits;
    for (; exponent > 0; exponent /= 2) {
        if (exponent % 2) power = multiply(power, base);
        base = multiply(base, base);
    }
    return power;
}

uint64_t BrokenPower(uint64_t base, Fixed exponent) {
    return base == 0 ? 0 : Exp2((Wide{Log2(base)} * exponent.Raw()) >> Fixed::fraction_bits);
}

}  // namespace

Fixed Pow(Fixed base, Fixed exponent) {
    const bool whole = Floor(exponent) == exponent;
    if (base < 0 && !whole) return Fixed::nan;
    if (base == 0 && exponent < 0) return Fixed::infinity;
    const bool negative = base < 0 && exponent.ToLong() % 2 != 0;
    const uint64_t size = Magnitude(base);
    return WithSign(
        negative, whole && exponent >= 0 ? WholePower(size, exponent.ToLong()) : BrokenPower(size, exponent));
}

}  // namespace engine
