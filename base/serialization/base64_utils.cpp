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

// What a digit adds to the three bytes of its group, by its place there. Negative for what is no digit.
constexpr auto base64_bytes = [] {
    std::array<std::array<int32_t, 256>, 4> places;
    for (size_t place = 0; place < 4; ++place) {
        places[place].fill(-1);
        for (uint32_t value = 0; value < 64; ++value) {
            const uint32_t bytes = __builtin_bswap32(value << (26 - 6 * place));
            places[place][static_cast<uint8_t>(base64_digits[value])] = static_cast<int32_t>(bytes);
        }
    }
    return places;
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
    if (encoded.empty() || encoded.size() % 4 != 0) return 0;
    const auto bytes_of = [](const uint8_t* group) {
        return base64_bytes[0][group[0]] | base64_bytes[1][group[1]] | base64_bytes[2][group[2]] |
               base64_bytes[3][group[3]];
    };
    const uint8_t* group = encoded.data();
    const uint8_t* const last = group + encoded.size() - 4;
    for (; group != last; group += 4, data += 3) {
        const int32_t bytes = bytes_of(group);
        if (bytes < 0) return 0;
        std::memcpy(data, &bytes, 4);  // the fourth makes way for the next group
    }
    // The last group may be filled up, which stands for zeros.
    uint8_t filled[4] = {last[0], last[1], last[2], last[3]};
    size_t pads = 0;
    for (; pads < 2 && filled[3 - pads] == '='; ++pads) filled[3 - pads] = 'A';
    const int32_t bytes = bytes_of(filled);
    if (bytes < 0) return 0;
    std::memcpy(data, &bytes, 3);
    return encoded.size() / 4 * 3 - pads;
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
