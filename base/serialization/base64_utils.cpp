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
    uint8_t few[1024];
    std::unique_ptr<uint8_t[]> many;
    uint8_t* data = few;
    const size_t room = encoded.size() / 4 * 3 + decoded_base64_slack;
    if (room > sizeof few) {
        many = std::make_unique_for_overwrite<uint8_t[]>(room);
        data = many.get();
    }

    const DecodedBase64 decoded = Fastest().decode(encoded, data);
    if (decoded.size == 0 && !encoded.empty()) {
        engine::Bytes clean(encoded.begin(), encoded.end());
        if (std::erase_if(clean, IsSpace) == 0) {
            engine::Throw(engine::ErrorKind::Format, "the text is not valid Base64");
        }
        return Decode(clean, text);
    }
    text = std::string(reinterpret_cast<const char*>(data), decoded.size);
    if (!decoded.is_ascii && !engine::IsUtf8(text)) text = engine::RepairUtf8(text);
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
