/*
 * Does the arithmetic that needs more than 64 bits, and the conversions from and to text and
 * bytes. Operands of either form are widened to a Number, and Large::Make picks the form of the
 * result. Copies share one large value through its owner count, and the last of them frees it.
 */
#include "engine/math/big_int.h"

#include <atomic>
#include <bit>
#include <boost/multiprecision/cpp_int.hpp>

#include "engine/core/blanks.h"
#include "engine/core/error.h"
#include "engine/core/pool.h"
#include "engine/core/text.h"

namespace engine {

// Intermediate results may be larger than what it holds without asking for memory.
using Number = boost::multiprecision::number<boost::multiprecision::cpp_int_backend<
    0, 0, boost::multiprecision::signed_magnitude, boost::multiprecision::unchecked,
    PoolAllocator<boost::multiprecision::limb_type>>>;

struct BigInt::Large : Pooled {
    explicit Large(Number number) : value(std::move(number)) {}

    const Number value;
    // Starts at one for the BigInt that Make returns; mutable because BigInt holds a pointer to
    // const.
    mutable std::atomic<int> owners = 1;

    static Number Read(const BigInt& number) {
        return number.large_ ? number.large_->value : Number(number.small_);
    }
    static BigInt Make(Number value) {
        // Whatever fits goes back to the small form, so that each value has just one form:
        // FitsLong and ToLong look at the pointer alone.
        if (value >= INT64_MIN && value <= INT64_MAX) return static_cast<int64_t>(value);
        BigInt result;
        result.large_ = new Large(std::move(value));
        return result;
    }
    static Number ReadDivisor(const BigInt& number) {
        if (number == 0) Throw(ErrorKind::Argument, "Division by zero");
        return Read(number);
    }
};

void BigInt::Share() const {
    // Relaxed will do, since the caller already has an owner that keeps the value alive.
    large_->owners.fetch_add(1, std::memory_order_relaxed);
}

void BigInt::Release() const {
    // The last owner must see the other threads done with the value before deleting it, hence
    // acquire and release.
    if (large_->owners.fetch_sub(1, std::memory_order_acq_rel) == 1) delete large_;
}

bool BigInt::Parse(std::string_view text, BigInt& result) {
    text = WithoutBlanks(text);
    const bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);
    const auto is_digit = [](char c) { return c >= '0' && c <= '9'; };
    // A lone sign leaves an empty text, which all_of would accept. Failure returns before `result`
    // is touched.
    if (text.empty() || !std::all_of(text.begin(), text.end(), is_digit)) return false;
    // A leading zero would make it octal.
    text.remove_prefix(std::min(text.find_first_not_of('0'), text.size() - 1));
    const Number value{text};
    result = Large::Make(negative ? Number(-value) : value);
    return true;
}

BigInt BigInt::FromBytes(const uint8_t* bytes, size_t size) {
    const bool negative = size > 0 && bytes[size - 1] >= 0x80;
    const uint8_t padding = negative ? 0xff : 0;
    while (size > 0 && bytes[size - 1] == padding) --size;
    // Starting from all ones or all zeros puts the trimmed padding back: the bytes 7f ff shrink to
    // 7f and still give -129.
    if (size < sizeof(int64_t)) {
        uint64_t value = negative ? ~uint64_t{0} : 0;
        for (size_t i = size; i-- > 0;) value = value << 8 | bytes[i];
        return static_cast<int64_t>(value);
    }
    Number value;
    import_bits(value, bytes, bytes + size, 8, false);
    if (negative) value -= Number(1) << (size * 8);
    return Large::Make(std::move(value));
}

size_t BigInt::ByteCount() const {
    // A negative number needs as many bits as the one that has every bit the other way.
    size_t bits = 0;
    if (large_) {
        const Number& value = large_->value;
        bits = msb(value < 0 ? Number(-value - 1) : value) + 1;
    } else {
        bits = static_cast<size_t>(std::bit_width(static_cast<uint64_t>(small_ < 0 ? ~small_ : small_)));
    }
    // 127 has 7 bits and takes one byte, 128 has 8 and takes two; -128 is measured as 127 and
    // takes one.
    return bits / 8 + 1;  // there is always room for the sign
}

std::vector<uint8_t> BigInt::ToBytes() const {
    std::vector<uint8_t> bytes(ByteCount());
    if (large_) {
        Number value = large_->value;
        if (value < 0) value += Number(1) << (bytes.size() * 8);
        // Leading zero bytes are not written; those already in the vector stand, as the ninth byte
        // of 2^63 does.
        export_bits(value, bytes.begin(), 8, false);
    } else {
        for (size_t i = 0; i < bytes.size(); ++i) bytes[i] = static_cast<uint8_t>(small_ >> (i * 8));
    }
    return bytes;
}

std::string BigInt::ToText() const {
    return large_ ? large_->value.str() : Concat(small_);
}

int64_t BigInt::ToLong() const {
    if (large_) Throw(ErrorKind::Overflow, Concat(ToText(), " does not fit into 64 bits"));
    return small_;
}

double BigInt::ToDouble() const {
    return large_ ? static_cast<double>(large_->value) : static_cast<double>(small_);
}

BigInt BigInt::AddLarge(const BigInt& a, const BigInt& b) {
    return Large::Make(Large::Read(a) + Large::Read(b));
}
BigInt BigInt::SubtractLarge(const BigInt& a, const BigInt& b) {
    return Large::Make(Large::Read(a) - Large::Read(b));
}
BigInt BigInt::MultiplyLarge(const BigInt& a, const BigInt& b) {
    return Large::Make(Large::Read(a) * Large::Read(b));
}
BigInt BigInt::DivideLarge(const BigInt& a, const BigInt& b) {
    // Small operands also come here when the divisor is 0 or -1: INT64_MIN / -1 becomes 2^63, a
    // large value.
    return Large::Make(Large::Read(a) / Large::ReadDivisor(b));
}
BigInt BigInt::RemainderLarge(const BigInt& a, const BigInt& b) {
    return Large::Make(Large::Read(a) % Large::ReadDivisor(b));
}
std::strong_ordering BigInt::CompareLarge(const BigInt& a, const BigInt& b) {
    return Large::Read(a).compare(Large::Read(b)) <=> 0;
}

}  // namespace engine
