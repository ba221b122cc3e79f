#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// An integer of any size: health and damage outgrow 64 bits. Values that fit into 64 bits need no memory.
// Division truncates toward zero; dividing by zero throws. A large value never changes once it is made:
// copies are cheap, and one can be read while another thread replaces the original.
class BigInt {
  public:
    BigInt() = default;
    template <std::integral Integer>
    BigInt(Integer value) : small_(static_cast<int64_t>(value)) {}
    BigInt(const BigInt& b) : small_(b.small_), large_(b.large_) {
        if (large_) Share();
    }
    BigInt(BigInt&& b) noexcept : small_(b.small_), large_(std::exchange(b.large_, nullptr)) {}
    BigInt& operator=(const BigInt& b) { return *this = BigInt(b); }
    BigInt& operator=(BigInt&& b) noexcept {
        small_ = b.small_;
        std::swap(large_, b.large_);
        return *this;
    }
    ~BigInt() {
        if (large_) Release();
    }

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

    BigInt operator-() const { return 0 - *this; }
    friend BigInt operator+(const BigInt& a, const BigInt& b) {
        int64_t sum = 0;
        return AreSmall(a, b) && !__builtin_add_overflow(a.small_, b.small_, &sum) ? sum : AddLarge(a, b);
    }
    friend BigInt operator-(const BigInt& a, const BigInt& b) {
        int64_t rest = 0;
        return AreSmall(a, b) && !__builtin_sub_overflow(a.small_, b.small_, &rest) ? rest
                                                                                    : SubtractLarge(a, b);
    }
    friend BigInt operator*(const BigInt& a, const BigInt& b) {
        int64_t product = 0;
        return AreSmall(a, b) && !__builtin_mul_overflow(a.small_, b.small_, &product) ? product
                                                                                       : MultiplyLarge(a, b);
    }
    friend BigInt operator/(const BigInt& a, const BigInt& b) {
        return AreSmall(a, b) && IsPlainDivisor(b) ? a.small_ / b.small_ : DivideLarge(a, b);
    }
    // With the sign of `a`.
    friend BigInt operator%(const BigInt& a, const BigInt& b) {
        return AreSmall(a, b) && IsPlainDivisor(b) ? a.small_ % b.small_ : RemainderLarge(a, b);
    }
    BigInt& operator+=(const BigInt& b) { return *this = *this + b; }
    BigInt& operator-=(const BigInt& b) { return *this = *this - b; }
    BigInt& operator*=(const BigInt& b) { return *this = *this * b; }
    BigInt& operator/=(const BigInt& b) { return *this = *this / b; }
    BigInt& operator%=(const BigInt& b) { return *this = *this % b; }

    bool operator==(const BigInt& b) const {
        return AreSmall(*this, b) ? small_ == b.small_ : CompareLarge(*this, b) == 0;
    }
    std::strong_ordering operator<=>(const BigInt& b) const {
        return AreSmall(*this, b) ? small_ <=> b.small_ : CompareLarge(*this, b);
    }

  private:
    struct Large;

    void Share() const;
    void Release() const;
    static bool AreSmall(const BigInt& a, const BigInt& b) { return !a.large_ && !b.large_; }
    // Zero has no quotient, and that of the smallest integer and -1 does not fit.
    static bool IsPlainDivisor(const BigInt& b) { return b.small_ != 0 && b.small_ != -1; }
    static BigInt AddLarge(const BigInt& a, const BigInt& b);
    static BigInt SubtractLarge(const BigInt& a, const BigInt& b);
    static BigInt MultiplyLarge(const BigInt& a, const BigInt& b);
    static BigInt DivideLarge(const BigInt& a, const BigInt& b);
    static BigInt RemainderLarge(const BigInt& a, const BigInt& b);
    static std::strong_ordering CompareLarge(const BigInt& a, const BigInt& b);

    int64_t small_ = 0;
    const Large* large_ = nullptr;  // only while the value does not fit into small_
};

}  // namespace engine
