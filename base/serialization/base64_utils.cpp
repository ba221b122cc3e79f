#include "base/serialization/base64_utils.h"

#include <array>
#include <cstring>

#include "engine/core/error.h"
#include "engine/core/utf8.h"

namespace tolvi {

namespace {

constexpr char base64_digits[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
// The two digits of each half of a group, by its 12 bits.
constexpr auto base64_pairs = [] {
    std::array<std::array<char, 2>, 4096> pairs{};
    for (size_t bits = 0; bits < pairs.size(); ++bits) {
        pairs[bits] = {base64_digits[bits >> 6], base64_digits[bits & 63]};
    }
    return pairs;
}();

constexpr uint8_t no_base64_digit = 0xFF;

constexpr auto values_of_base64 = [] {
    std::array<uint8_t, 256> table;
    table.fill(no_base64_digit);
    for (uint8_t value = 0; value < 64; ++value) table[static_cast<uint8_t>(base64_digits[value])] = value;
    return table;
}();

bool IsSpace(uint8_t byte) {
    return byte == ' ' || byte == '\t' || byte == '\n' || byte == '\r';
}

}  // namespace

void Base64Utils::Encode(std::string_view data, uint8_t* encoded) {
    const auto write = [&](uint32_t group) {
        std::memcpy(encoded, &base64_pairs[group >> 12], 2);
        std::memcpy(encoded + 2, &base64_pairs[group & 4095], 2);
        encoded += 4;
    };
    // Four bytes are read at once, and the last of them again with the next group.
    for (; data.size() > 3; data.remove_prefix(3)) {
        uint32_t four;
        std::memcpy(&four, data.data(), sizeof four);
        write(__builtin_bswap32(four) >> 8);
    }
    if (data.empty()) return;
    const auto byte = [&](size_t at) { return at < data.size() ? static_cast<uint8_t>(data[at]) : 0u; };
    write(byte(0) << 16 | byte(1) << 8 | byte(2));
    if (data.size() < 3) encoded[-1] = '=';
    if (data.size() < 2) encoded[-2] = '=';
}

engine::Bytes Base64Utils::encode_bytes(std::string_view data) {
    engine::Bytes encoded(EncodedSize(data.size()));
    Encode(data, encoded.data());
    return encoded;
}

size_t Base64Utils::Decode(engine::ByteView encoded, uint8_t* data) {
    if (encoded.size() % 4 != 0) return 0;
    size_t size = 0;
    for (size_t at = 0; at < encoded.size(); at += 4) {
        const uint8_t* group = encoded.data() + at;
        const size_t pads = at + 4 < encoded.size() || group[3] != '=' ? 0 : group[2] != '=' ? 1 : 2;
        const uint8_t first = values_of_base64[group[0]];
        const uint8_t second = values_of_base64[group[1]];
        const uint8_t third = pads > 1 ? 0 : values_of_base64[group[2]];
        const uint8_t fourth = pads > 0 ? 0 : values_of_base64[group[3]];
        if ((first | second | third | fourth) == no_base64_digit) return 0;
        const int bits = first << 18 | second << 12 | third << 6 | fourth;
        data[size] = static_cast<uint8_t>(bits >> 16);
        data[size + 1] = static_cast<uint8_t>(bits >> 8);
        data[size + 2] = static_cast<uint8_t>(bits);
        size += 3 - pads;
    }
    return size;
}

void Base64Utils::Decode(engine::ByteView encoded, std::string& text) {
    text.resize(encoded.size() / 4 * 3);
    text.resize(Decode(encoded, reinterpret_cast<uint8_t*>(text.data())));
    if (text.empty() && !encoded.empty()) {
        engine::Bytes clean(encoded.begin(), encoded.end());
        if (std::erase_if(clean, IsSpace) == 0) {
            engine::Throw(engine::ErrorKind::Format, "the text is not valid Base64");
        }
        return Decode(clean, text);
    }
    if (!engine::IsUtf8(text)) text = engine::RepairUtf8(text);
}

std::string Base64Utils::decode(engine::ByteView data, int32_t offset, int32_t length) {
    if (offset < 0 || length < 0 || int64_t{offset} + length > static_cast<int64_t>(data.size())) {
        engine::Throw(engine::ErrorKind::Argument, "the text lies outside the bytes");
    }
    std::string text;
    Decode(data.subspan(static_cast<size_t>(offset), static_cast<size_t>(length)), text);
    return text;
}

}  // namespace tolvi
