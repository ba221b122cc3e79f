/*
 * Divides fixed numbers by way of 128 bits, clamping quotients that are too large to plus or minus
 * infinity.
 */
#include "engine/math/fixed.h"

namespace engine {

Fixed Fixed::operator/(Fixed b) const {
    __extension__ using Wide = __int128;
    if (b.raw_ == 0) return FromRaw(raw_ == 0 ? INT64_MIN : raw_ < 0 ? INT64_MIN + 1 : INT64_MAX);
    const Wide quotient = (Wide{raw_} << fraction_bits) / b.raw_;
    if (quotient > INT64_MAX) return FromRaw(INT64_MAX);
    if (quotient < INT64_MIN + 1) return FromRaw(INT64_MIN + 1);
    return FromRaw(static_cast<int64_t>(quotient));
}

Fixed Fixed::operator%(Fixed b) const {
    if (b.raw_ == 0) return FromRaw(INT64_MIN);
    // INT64_MIN % -1 would overflow, and that remainder is zero anyway.
    return FromRaw(b.raw_ == -1 ? 0 : raw_ % b.raw_);
}

}  // namespace engine
