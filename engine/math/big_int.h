#pragma once

#include <compare>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// An integer of any size: health and damage outgrow 64 bits. Values that fit into 64 bits need no memory.
// Division truncates toward zero; dividing by zero throws. A large value never changes once it is made:
// copies are cheap, and one can be read while another thread replaces the original.
class BigInt {
  public:
    BigInt() = default;
    BigInt(int64_t value) : small_(value) {}

    // Decimal digits with an optional sign. Answers whether the text is a number.
    static bool Parse(std::string_view text, BigInt& result);
    // Two's complement, least significant byte first. Any length will do, also none, which is zero.
    static BigInt FromBytes(const uint8_t* bytes, size_t size);
    // The shortest such form, at least one byte.
    std::vector<uint8_t> ToBytes() const;
    size_t ByteCount() const;

    std::string ToText() const;
    bool FitsLong() const { return !large_; }
    // Throws when the value does not fit.
    int64_t ToLong() const;
    double ToDouble() const;

    BigInt operator-() const { return BigInt() - *this; }
    BigInt operator+(const BigInt& b) const {
        int64_t sum = 0;
        const bool fits = BothSmall(b) && !__builtin_add_overflow(small_, b.small_, &sum);
        return fits ? BigInt(sum) : AddLarge(b);
    }
    BigInt operator-(const BigInt& b) const {
        int64_t difference = 0;
        const bool fits = BothSmall(b) && !__builtin_sub_overflow(small_, b.small_, &difference);
        return fits ? BigInt(difference) : SubtractLarge(b);
    }
    BigInt operator*(const BigInt& b) const {
        int64_t product = 0;
        const bool fits = BothSmall(b) && !__builtin_mul_overflow(small_, b.small_, &product);
        return fits ? BigInt(product) : MultiplyLarge(b);
    }
    BigInt operator/(const BigInt& b) const {
        return BothSmall(b) && IsPlainDivisor(b) ? BigInt(small_ / b.small_) : DivideLarge(b);
    }
    BigInt operator%(const BigInt& b) const {
        return BothSmall(b) && IsPlainDivisor(b) ? BigInt(small_ % b.small_) : RemainderLarge(b);
    }
    BigInt& operator+=(const BigInt& b) { return *this = *this + b; }
    BigInt& operator-=(const BigInt& b) { return *this = *this - b; }
    BigInt& operator*=(const BigInt& b) { return *this = *this * b; }
    BigInt& operator/=(const BigInt& b) { return *this = *this / b; }
    BigInt& operator%=(const BigInt& b) { return *this = *this % b; }

    bool operator==(const BigInt& b) const {
        return BothSmall(b) ? small_ == b.small_ : CompareLarge(b) == std::strong_ordering::equal;
    }
    std::strong_ordering operator<=>(const BigInt& b) const {
        return BothSmall(b) ? small_ <=> b.small_ : CompareLarge(b);
    }

  private:
    struct Large;

    bool BothSmall(const BigInt& b) const { return !large_ && !b.large_; }
    // Zero has no quotient, and the smallest integer divided by -1 does not fit.
    static bool IsPlainDivisor(const BigInt& b) { return b.small_ != 0 && b.small_ != -1; }
    BigInt AddLarge(const BigInt& b) const;
    BigInt SubtractLarge(const BigInt& b) const;
    BigInt MultiplyLarge(const BigInt& b) const;
    BigInt DivideLarge(const BigInt& b) const;
    BigInt RemainderLarge(const BigInt& b) const;
    std::strong_ordering CompareLarge(const BigInt& b) const;

    int64_t small_ = 0;
    std::shared_ptr<const Large> large_;  // only while the value does not fit into small_
};

}  // namespace engine
