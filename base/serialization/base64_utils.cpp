#include "base/serialization/base64_utils.h"

#include "engine/core/error.h"
#include "engine/core/utf8.h"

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

bool IsSpace(uint8_t byte) {
    return byte == ' ' || byte == '\t' || byte == '\n' || byte == '\r';
}

[[noreturn]] void ThrowNoBase64() {
    engine::Throw(engine::ErrorKind::Format, "the text is not valid Base64");
}

}  // namespace

void Base64Utils::Encode(std::string_view data, uint8_t* encoded) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(data.data());
    size_t left = data.size();
    for (; left >= 3; left -= 3, bytes += 3, encoded += 4) {
        encoded[0] = digits[bytes[0] >> 2];
        encoded[1] = digits[(bytes[0] & 3) << 4 | bytes[1] >> 4];
        encoded[2] = digits[(bytes[1] & 15) << 2 | bytes[2] >> 6];
        encoded[3] = digits[bytes[2] & 63];
    }
    if (left == 0) return;
    const uint8_t second = left == 2 ? bytes[1] : 0;
    encoded[0] = digits[bytes[0] >> 2];
    encoded[1] = digits[(bytes[0] & 3) << 4 | second >> 4];
    encoded[2] = left == 2 ? digits[(second & 15) << 2] : '=';
    encoded[3] = '=';
}

engine::Bytes Base64Utils::encode_bytes(std::string_view data) {
    engine::Bytes encoded(EncodedSize(data.size()));
    Encode(data, encoded.data());
    return encoded;
}

void Base64Utils::Decode(engine::ByteView encoded, std::string& text) {
    text.resize(encoded.size() / 4 * 3);
    size_t written = 0;
    uint32_t bits = 0;
    int digit_count = 0;
    int pads = 0;
    for (const uint8_t byte : encoded) {
        if (IsSpace(byte)) continue;
        if (byte == '=') {
            ++pads;
            continue;
        }
        const uint8_t value = values[byte];
        if (value == no_digit || pads > 0) ThrowNoBase64();
        bits = bits << 6 | value;
        if (++digit_count == 4) {
            text[written++] = static_cast<char>(bits >> 16);
            text[written++] = static_cast<char>(bits >> 8);
            text[written++] = static_cast<char>(bits);
            digit_count = 0;
        }
    }
    if (digit_count + pads != (digit_count ? 4 : 0) || digit_count == 1) ThrowNoBase64();
    if (digit_count >= 2) text[written++] = static_cast<char>(bits >> (digit_count == 2 ? 4 : 10));
    if (digit_count == 3) text[written++] = static_cast<char>(bits >> 2);
    text.resize(written);
    if (!engine::IsUtf8(text)) text = engine::RepairUtf8(text);
}

std::string Base64Utils::decode(engine::ByteView data, int32_t offset, int32_t length) {
    if (offset < 0 || length < 0 || static_cast<size_t>(offset) + static_cast<size_t>(length) > data.size()) {
        engine::Throw(engine::ErrorKind::Argument, "the text lies outside the bytes");
    }
    std::string text;
    Decode(data.subspan(static_cast<size_t>(offset), static_cast<size_t>(length)), text);
    return text;
}

}  // namespace tolvi
