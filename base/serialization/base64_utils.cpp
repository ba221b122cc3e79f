#include "base/serialization/base64_utils.h"

#include "base/serialization/base64_code.h"
#include "engine/core/error.h"
#include "engine/core/utf8.h"

namespace tolvi {

namespace {

const Base64Code& Fastest() {
    static const Base64Code& fastest = *std::find_if(Base64Codes().begin(), Base64Codes().end(),
                                                     [](const Base64Code& code) { return code.runs_here; });
    return fastest;
}

bool IsSpace(uint8_t byte) {
    return byte == ' ' || byte == '\t' || byte == '\n' || byte == '\r';
}

}  // namespace

void Base64Utils::Encode(std::string_view data, uint8_t* encoded) {
    Fastest().encode(engine::AsBytes(data), encoded);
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
    uint8_t data[768 + 64];
    for (size_t at = 0; at < encoded.size();) {
        const engine::ByteView part = encoded.subspan(at, std::min<size_t>(encoded.size() - at, 1024));
        at += part.size();
        const DecodedBase64 decoded = Fastest().decode(part, data);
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
