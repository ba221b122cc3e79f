#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// A number with 32 fraction bits: everything that decides a battle is counted in these, so that every machine
// gets the same result. Products and the conversion to an integer round down; division, roots and decimal
// texts truncate toward zero. Arithmetic wraps, as integers do.
class Fixed {
  public:
    static constexpr int fraction_bits = 32;

    constexpr Fixed() = default;
    template <std::integral Integer>
    constexpr Fixed(Integer value) : raw_(static_cast<int64_t>(value) * (int64_t{1} << fraction_bits)) {}

    static constexpr Fixed FromRaw(int64_t raw) {
        Fixed result;
        result.raw_ = raw;
        return result;
    }
    // "1.15", "-0.0334": integers alone, no floating point. Answers whether the text is a number.
    static bool Parse(std::string_view text, Fixed& result);
    // For values written in the source; throws when the text is no number.
    static Fixed Of(std::string_view text);

    constexpr int64_t Raw() const { return raw_; }
    constexpr int32_t ToInt() const { return static_cast<int32_t>(raw_ >> fraction_bits); }
    constexpr int64_t ToLong() const { return raw_ >> fraction_bits; }
    // For the view only.
    float ToFloat() const;
    double ToDouble() const;
    std::string ToText() const;

    constexpr bool operator==(const Fixed&) const = default;
    constexpr std::strong_ordering operator<=>(const Fixed&) const = default;

    constexpr Fixed operator-() const { return FromRaw(-raw_); }
    constexpr Fixed operator+(Fixed b) const { return FromRaw(raw_ + b.raw_); }
    constexpr Fixed operator-(Fixed b) const { return FromRaw(raw_ - b.raw_); }
    constexpr Fixed operator*(Fixed b) const {
        __extension__ using Wide = __int128;
        return FromRaw(static_cast<int64_t>((Wide{raw_} * b.raw_) >> fraction_bits));
    }
    Fixed operator/(Fixed b) const;
    Fixed operator%(Fixed b) const;
    constexpr Fixed& operator+=(Fixed b) { return *this = *this + b; }
    constexpr Fixed& operator-=(Fixed b) { return *this = *this - b; }
    constexpr Fixed& operator*=(Fixed b) { return *this = *this * b; }
    Fixed& operator/=(Fixed b) { return *this = *this / b; }
    Fixed& operator%=(Fixed b) { return *this = *this % b; }

  private:
    int64_t raw_ = 0;
};

}  // namespace engine
