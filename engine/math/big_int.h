#pragma once

#include <compare>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// An integer of any size: health and damage outgrow 64 bits. Values that fit into 64 bits need no memory.
// Division truncates toward zero.
class BigInt {
  public:
    BigInt() = default;
    BigInt(int64_t value) : small_(value) {}

    // Decimal digits with an optional sign. Answers whether the text is a number.
    static bool Parse(std::string_view text, BigInt& result);
    // The shortest two's-complement form, least significant byte first; zero is one byte.
    static BigInt FromBytes(const uint8_t* bytes, size_t size);
    std::vector<uint8_t> ToBytes() const;
    size_t ByteCount() const;

    std::string ToText() const;
    bool FitsLong() const { return !large_; }
    // Throws when the value does not fit.
    int64_t ToLong() const;
    double ToDouble() const;

    BigInt operator-() const;
    BigInt operator+(const BigInt& b) const;
    BigInt operator-(const BigInt& b) const;
    BigInt operator*(const BigInt& b) const;
    BigInt operator/(const BigInt& b) const;
    BigInt operator%(const BigInt& b) const;
    BigInt& operator+=(const BigInt& b) { return *this = *this + b; }
    BigInt& operator-=(const BigInt& b) { return *this = *this - b; }
    BigInt& operator*=(const BigInt& b) { return *this = *this * b; }
    BigInt& operator/=(const BigInt& b) { return *this = *this / b; }

    bool operator==(const BigInt& b) const;
    std::strong_ordering operator<=>(const BigInt& b) const;

  private:
    struct Large;

    int64_t small_ = 0;
    std::shared_ptr<const Large> large_;  // only while the value does not fit into small_
};

}  // namespace engine
