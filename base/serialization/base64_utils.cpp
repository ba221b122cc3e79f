#include "base/serialization/base64_utils.h"

#include "base/serialization/base64_vectors.h"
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

void EncodePlainly(engine::ByteView data, uint8_t* encoded) {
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

// Answers the size of the data, or 0 when the text is not digits alone with up to two "=" behind them.
size_t DecodePlainly(engine::ByteView encoded, uint8_t* data) {
    if (encoded.size() % 4 != 0) return 0;
    size_t size = 0;
    for (size_t at = 0; at < encoded.size(); at += 4, size += 3) {
        const uint8_t* group = encoded.data() + at;
        const size_t pads = at + 4 < encoded.size() || group[3] != '=' ? 0 : group[2] != '=' ? 1 : 2;
        const uint8_t first = values[group[0]];
        const uint8_t second = values[group[1]];
        const uint8_t third = pads > 1 ? 0 : values[group[2]];
        const uint8_t fourth = pads > 0 ? 0 : values[group[3]];
        if ((first | second | third | fourth) == no_digit) return 0;
        data[size] = static_cast<uint8_t>(first << 2 | second >> 4);
        data[size + 1] = static_cast<uint8_t>(second << 4 | third >> 2);
        data[size + 2] = static_cast<uint8_t>(third << 6 | fourth);
        size -= pads;
    }
    return size;
}

bool IsSpace(uint8_t byte) {
    return byte == ' ' || byte == '\t' || byte == '\n' || byte == '\r';
}

}  // namespace

void Base64Utils::Encode(std::string_view data, uint8_t* encoded) {
    if (has_base64_vectors && data.size() >= 16) {
        EncodeBase64ByVectors(engine::AsBytes(data), encoded);
    } else {
        EncodePlainly(engine::AsBytes(data), encoded);
    }
}

engine::Bytes Base64Utils::encode_bytes(std::string_view data) {
    engine::Bytes encoded(EncodedSize(data.size()));
    Encode(data, encoded.data());
    return encoded;
}

void Base64Utils::Decode(engine::ByteView encoded, std::string& text) {
    text.clear();
    bool is_ascii = true;
    // In parts, so that the text need not be cleared before it is written.
    uint8_t data[768 + 6];
    for (size_t at = 0; at < encoded.size();) {
        const engine::ByteView part = encoded.subspan(at, std::min<size_t>(encoded.size() - at, 1024));
        at += part.size();
        Base64Decoded decoded;
        if (has_base64_vectors && part.size() >= 16) {
            decoded = DecodeBase64ByVectors(part, data);
        } else {
            decoded.size = DecodePlainly(part, data);
        }
        const bool is_whole = decoded.size == part.size() / 4 * 3 || at == encoded.size();
        if (decoded.size == 0 || !is_whole) {
            engine::Bytes clean(encoded.begin(), encoded.end());
            if (std::erase_if(clean, IsSpace) == 0) {
                engine::Throw(engine::ErrorKind::Format, "the text is not valid Base64");
            }
            return Decode(clean, text);
        }
        text.append(reinterpret_cast<const char*>(data), decoded.size);
        is_ascii &= decoded.is_ascii;
    }
    if (!is_ascii && !engine::IsUtf8(text)) text = engine::RepairUtf8(text);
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
