#include "engine/math/fixed.h"

#include <algorithm>
#include <array>
#include <bit>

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

// The quotient must fit. The compiler's own division of 128 bits does not rely on that and takes twice as
// long.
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

// Below, a share is a number from 0 to 1: UINT64_MAX stands for 1, and ~share for 1 - share.
uint64_t TakeShare(uint64_t share, uint64_t value) {
    return static_cast<uint64_t>((UnsignedWide{share} * value) >> 64);
}

}  // namespace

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

// Chebyshev fits, off by less than 2^-38, in units of 2^-63: of sin(x pi/2) / x and of atan(x) / x by the
// square of x. They start with the highest power, and their signs alternate.
constexpr std::array<uint64_t, 7> sine = {503831296710,         33164532300175,     1479789066676635,
                                          43181553301909420,    735034739317968350, 5957967193679749668,
                                          14488038916153516224U};
constexpr std::array<uint64_t, 14> arc_tangent = {
    2458969129175386,    19948257594783553,   76018109012846548,   183890452742315753, 325287310470630517,
    465370562878951655,  587168371144537620,  702290623671013020,  837186929430528544, 1024663909210072769,
    1317613334193307289, 1844673977597333969, 3074457339083163984, 9223372036838143486};

template <size_t Size>
Fixed OddFunction(const std::array<uint64_t, Size>& coefficients, uint64_t x) {
    const uint64_t square = TakeShare(x, x);
    uint64_t sum = 0;
    for (const uint64_t coefficient : coefficients) sum = coefficient - TakeShare(square, sum);
    return Fixed::FromRaw(static_cast<int64_t>((TakeShare(x, sum) + (1U << 30)) >> 31));
}

// A full turn is 2^64, so that turns drop out by themselves.
uint64_t TurnOf(Fixed angle) {
    constexpr int64_t a_radian = 2935890503282001226;
    return static_cast<uint64_t>((Wide{angle.Raw()} * a_radian) >> Fixed::fraction_bits);
}

Fixed SineOfTurn(uint64_t turn) {
    const uint64_t quarter = turn >> 62;
    // In every other quarter the sine goes back the way it came, and in the last two it is below zero.
    const uint64_t share = turn << 2 ^ (quarter & 1 ? UINT64_MAX : 0);
    const Fixed result = OddFunction(sine, share);
    return quarter & 2 ? -result : result;
}

}  // namespace

Fixed Sin(Fixed angle) {
    return SineOfTurn(TurnOf(angle));
}

Fixed Cos(Fixed angle) {
    constexpr uint64_t quarter_turn = uint64_t{1} << 62;
    return SineOfTurn(TurnOf(angle) + quarter_turn);
}

Fixed Atan2(Fixed y, Fixed x) {
    const uint64_t height = Magnitude(y);
    const uint64_t width = Magnitude(x);
    if (height == 0 && width == 0) return 0;
    const uint64_t slope =
        Divide(UnsignedWide{std::min(height, width)} * UINT64_MAX, std::max(height, width));
    Fixed angle = OddFunction(arc_tangent, slope);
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
    // The series of e to the power x, in units of 2^-63.
    constexpr uint64_t ln2 = 12786308645202655660U;
    const uint64_t x = TakeShare(static_cast<uint64_t>(logarithm) << (64 - logarithm_bits), ln2);
    uint64_t sum = uint64_t{1} << 63;
    uint64_t term = x / 2;
    for (uint64_t i = 2; term > 0; ++i) {
        sum += term;
        term = TakeShare(x, term) / i;
    }
    const auto doubled = static_cast<uint64_t>((UnsignedWide{sum} << (whole + 33)) >> 63);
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

uint64_t FractionalPower(uint64_t base, Fixed exponent) {
    return base == 0 ? 0 : Exp2((Wide{Log2(base)} * exponent.Raw()) >> Fixed::fraction_bits);
}

}  // namespace

Fixed Pow(Fixed base, Fixed exponent) {
    const bool whole = Floor(exponent) == exponent;
    if (base < 0 && !whole) return Fixed::nan;
    if (base == 0 && exponent < 0) return Fixed::infinity;
    const bool negative = base < 0 && exponent.ToLong() % 2 != 0;
    const uint64_t size = Magnitude(base);
    return WithSign(negative, whole && exponent >= 0 ? WholePower(size, exponent.ToLong())
                                                     : FractionalPower(size, exponent));
}

}  // namespace engine
