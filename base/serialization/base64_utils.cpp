#include "base/serialization/base64_utils.h"

#include "base/serialization/base64_code.h"
#include "engine/core/error.h"
#include "engine/core/utf8.h"

namespace tolvi {

namespace {

[[gnu::always_inline]] inline const Base64Code& Fastest() {
    static const Base64Code& fastest = *std::find_if(Base64Codes().begin(), Base64Codes().end(),
                                                     [](const Base64Code& code) { return code.runs_here; });
    return fastest;
}

bool IsSpace(uint8_t byte) {
    return byte == ' ' || byte == '\t' || byte == '\n' || byte == '\r';
}

// Made where it lies: moving a text that was just made costs as much as making it.
inline void Replace(std::string& text, std::string_view content) noexcept {
    std::destroy_at(&text);
    std::construct_at(&text, content);
}

// What isn't UTF-8, or is no Base64 but for the white space in it.
[[gnu::noinline]] void Mend(engine::ByteView encoded, std::string_view content, std::string& text) {
    if (content.empty() && !encoded.empty()) {
        engine::Bytes clean(encoded.begin(), encoded.end());
        if (std::erase_if(clean, IsSpace) == 0) {
            engine::Throw(engine::ErrorKind::Format, "the text is not valid Base64");
        }
        return Base64Utils::Decode(clean, text);
    }
    text = engine::RepairUtf8(content);
}

[[gnu::always_inline]] inline void DecodeInto(uint8_t* data, engine::ByteView encoded, std::string& text) {
    const DecodedBase64 decoded = Fastest().decode(encoded, data);
    const std::string_view content(reinterpret_cast<const char*>(data), decoded.size);
    if (!content.empty() && (decoded.is_ascii || engine::IsUtf8(content))) [[likely]] {
        Replace(text, content);
    } else {
        Mend(encoded, content, text);
    }
}

[[gnu::noinline]] void DecodeLong(engine::ByteView encoded, std::string& text) {
    const size_t room = encoded.size() / 4 * 3 + decoded_base64_slack;
    DecodeInto(std::make_unique_for_overwrite<uint8_t[]>(room).get(), encoded, text);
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
    // Nearly all texts are short. What few others need would cost them a tenth, if it stood here.
    alignas(64) uint8_t data[1024];
    if (encoded.size() > sizeof data) return DecodeLong(encoded, text);
    DecodeInto(data, encoded, text);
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
