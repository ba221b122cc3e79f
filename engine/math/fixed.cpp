#include "engine/math/fixed.h"

#include "engine/core/error.h"
#include "engine/core/text.h"

namespace engine {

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
    // From the last digit to the first: each step drops less than one raw unit, and never too early.
    uint64_t rest = 0;
    for (auto digit = fraction.rbegin(); digit != fraction.rend(); ++digit) {
        if (*digit < '0' || *digit > '9') return false;
        rest = ((static_cast<uint64_t>(*digit - '0') << fraction_bits) + rest) / 10;
    }
    const auto raw = static_cast<int64_t>(units << fraction_bits | rest);
    result = FromRaw(negative ? -raw : raw);
    return true;
}

Fixed Fixed::Of(std::string_view text) {
    Fixed result;
    if (!Parse(text, result)) Throw(ErrorKind::Format, Concat("Not a number: ", text));
    return result;
}

float Fixed::ToFloat() const {
    return static_cast<float>(ToDouble());
}

double Fixed::ToDouble() const {
    return static_cast<double>(raw_) / 4294967296.0;
}

std::string Fixed::ToText() const {
    __extension__ using Wide = unsigned __int128;
    const bool negative = raw_ < 0;
    const uint64_t magnitude = negative ? -static_cast<uint64_t>(raw_) : static_cast<uint64_t>(raw_);
    const uint64_t fraction = magnitude & UINT32_MAX;
    std::string text = Concat(negative ? "-" : "", magnitude >> fraction_bits);
    if (fraction == 0) return text;
    // The fewest digits that Parse turns into the same value again; ten are always enough.
    uint64_t power = 1;
    uint64_t digits = 0;
    do {
        power *= 10;
        digits = static_cast<uint64_t>((Wide{fraction} * power + UINT32_MAX) >> fraction_bits);
    } while (Wide{digits} << fraction_bits >= Wide{fraction + 1} * power);
    text += '.';
    while (power /= 10) text += static_cast<char>('0' + digits / power % 10);
    return text;
}

}  // namespace engine
