#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// A number with 32 fraction bits: everything that decides a battle is counted in these, so that every machine
// gets the same result. Products and the conversion to an integer round down; division, roots and decimal
// texts truncate toward zero; sine, cosine, arc tangent and fractional powers round to the nearest. Sums and
// products wrap, as integers do. The others answer `infinity` (or minus it) for what is too large, also for a
// division by zero, and `nan` for what has no answer, as 0 / 0.
class Fixed {
  public:
    static constexpr int fraction_bits = 32;

    // To arithmetic these are numbers like any other.
    static const Fixed nan;  // below all others, and equal to itself
    static const Fixed infinity;
    static const Fixed lowest;
    static const Fixed highest;

    static const Fixed pi;
    static const Fixed half_pi;
    static const Fixed degree;  // in radians: Sin(angle * Fixed::degree)

    constexpr Fixed() = default;
    template <std::integral Integer>
    constexpr Fixed(Integer value) : raw_(static_cast<int64_t>(value) * (int64_t{1} << fraction_bits)) {}

    static constexpr Fixed FromRaw(int64_t raw) {
        Fixed result;
        result.raw_ = raw;
        return result;
    }
    // "1.15", "-0.0334": integers alone, no floating point. Answers whether the text is a number.
    static constexpr bool Parse(std::string_view text, Fixed& result);
    // For values written in the source: Fixed::Of("0.0334") is a constant, and a mistyped one does not
    // compile.
    static consteval Fixed Of(std::string_view text);

    constexpr int64_t Raw() const { return raw_; }
    constexpr int32_t ToInt() const { return static_cast<int32_t>(raw_ >> fraction_bits); }
    constexpr int64_t ToLong() const { return raw_ >> fraction_bits; }
    // For the view only.
    constexpr float ToFloat() const { return static_cast<float>(raw_) * 0x1p-32F; }
    constexpr double ToDouble() const { return static_cast<double>(raw_) * 0x1p-32; }
    // The shortest text that parses to the same number.
    std::string ToText() const;

    constexpr bool operator==(const Fixed&) const = default;
    constexpr std::strong_ordering operator<=>(const Fixed&) const = default;

    constexpr Fixed operator-() const { return FromRaw(-raw_); }
    friend constexpr Fixed operator+(Fixed a, Fixed b) { return FromRaw(a.raw_ + b.raw_); }
    friend constexpr Fixed operator-(Fixed a, Fixed b) { return FromRaw(a.raw_ - b.raw_); }
    friend constexpr Fixed operator*(Fixed a, Fixed b) {
        __extension__ using Wide = __int128;
        return FromRaw(static_cast<int64_t>((Wide{a.raw_} * b.raw_) >> fraction_bits));
    }
    friend Fixed operator/(Fixed a, Fixed b);
    // What the division to a whole quotient leaves, with the sign of `a`.
    friend Fixed operator%(Fixed a, Fixed b);
    constexpr Fixed& operator+=(Fixed b) { return *this = *this + b; }
    constexpr Fixed& operator-=(Fixed b) { return *this = *this - b; }
    constexpr Fixed& operator*=(Fixed b) { return *this = *this * b; }
    Fixed& operator/=(Fixed b) { return *this = *this / b; }
    Fixed& operator%=(Fixed b) { return *this = *this % b; }

  private:
    int64_t raw_ = 0;
};

constexpr bool Fixed::Parse(std::string_view text, Fixed& result) {
    const bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);
    const size_t point = text.find('.');
    const std::string_view whole = text.substr(0, point);
    const std::string_view fraction = point < text.size() ? text.substr(point + 1) : std::string_view();
    if (whole.empty() && fraction.empty()) return false;

    int64_t raw = 0;
    for (const char digit : whole) {
        if (digit < '0' || digit > '9') return false;
        raw = raw * 10 + (digit - '0');
        if (raw > INT32_MAX) return false;
    }
    // From the last digit to the first: so the rounding of each step cannot reach the result.
    int64_t rest = 0;
    for (auto digit = fraction.rbegin(); digit != fraction.rend(); ++digit) {
        if (*digit < '0' || *digit > '9') return false;
        rest = ((int64_t{*digit - '0'} << fraction_bits) + rest) / 10;
    }
    raw = (raw << fraction_bits) + rest;
    result = FromRaw(negative ? -raw : raw);
    return true;
}

consteval Fixed Fixed::Of(std::string_view text) {
    Fixed result;
    if (!Parse(text, result)) throw "not a number";
    return result;
}

inline constexpr Fixed Fixed::nan = FromRaw(INT64_MIN);
inline constexpr Fixed Fixed::infinity = FromRaw(INT64_MAX);
inline constexpr Fixed Fixed::lowest = FromRaw(INT64_MIN + 2);
inline constexpr Fixed Fixed::highest = FromRaw(INT64_MAX - 1);
inline constexpr Fixed Fixed::pi = FromRaw(13493037704);
inline constexpr Fixed Fixed::half_pi = FromRaw(6746518852);
inline constexpr Fixed Fixed::degree = FromRaw(74961320);

// std::min, std::max and std::clamp take fixed numbers as they are.
constexpr Fixed Abs(Fixed value) {
    return value < 0 ? -value : value;
}
constexpr Fixed Floor(Fixed value) {
    return value.ToInt();
}
Fixed Sqrt(Fixed value);
// The length of a vector, without the loss and the overflow of squares.
Fixed Hypot(Fixed x, Fixed y, Fixed z = 0);
Fixed Pow(Fixed base, Fixed exponent);
// Angles are radians.
Fixed Sin(Fixed angle);
Fixed Cos(Fixed angle);
// From minus pi to pi; 0 for a vector without length.
Fixed Atan2(Fixed y, Fixed x);

}  // namespace engine
