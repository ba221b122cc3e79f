#include "base/serialization/base64_code.h"

#include <array>

namespace tolvi {

namespace {

constexpr char digits[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr uint8_t no_digit = 0xFF;

constexpr auto values = [] {
    std::array<uint8_t, 256> table;
    table.fill(no_digit);
    for (uint8_t value = 0; value < 64; ++value) table[static_cast<uint8_t>(digits[value])] = value;
    return table;
}();

}  // namespace

void EncodeBase64Plainly(engine::ByteView data, uint8_t* encoded) {
    for (size_t at = 0; at < data.size(); at += 3, encoded += 4) {
        const size_t left = data.size() - at;
        const uint8_t first = data[at];
        const uint8_t second = left > 1 ? data[at + 1] : 0;
        const uint8_t third = left > 2 ? data[at + 2] : 0;
        encoded[0] = digits[first >> 2];
        encoded[1] = digits[(first & 3) << 4 | second >> 4];
        encoded[2] = left > 1 ? digits[(second & 15) << 2 | third >> 6] : '=';
        encoded[3] = left > 2 ? digits[third & 63] : '=';
    }
}

DecodedBase64 DecodeBase64Plainly(engine::ByteView encoded, uint8_t* data) {
    if (encoded.size() % 4 != 0) return {};
    DecodedBase64 decoded{0, true};
    for (size_t at = 0; at < encoded.size(); at += 4) {
        const uint8_t* group = encoded.data() + at;
        const size_t pads = at + 4 < encoded.size() || group[3] != '=' ? 0 : group[2] != '=' ? 1 : 2;
        const uint8_t first = values[group[0]];
        const uint8_t second = values[group[1]];
        const uint8_t third = pads > 1 ? 0 : values[group[2]];
        const uint8_t fourth = pads > 0 ? 0 : values[group[3]];
        if ((first | second | third | fourth) == no_digit) return {};
        const uint32_t bits = static_cast<uint32_t>(first << 18 | second << 12 | third << 6 | fourth);
        data[decoded.size] = static_cast<uint8_t>(bits >> 16);
        data[decoded.size + 1] = static_cast<uint8_t>(bits >> 8);
        data[decoded.size + 2] = static_cast<uint8_t>(bits);
        decoded.size += 3 - pads;
        decoded.is_ascii &= (bits & 0x808080) == 0;
    }
    return decoded;
}

#if !defined(__x86_64__)
std::span<const Base64Code> Base64Codes() {
    static const Base64Code codes[] = {{true, EncodeBase64Plainly, DecodeBase64Plainly}};
    return codes;
}
#endif

}  // namespace tolvi
