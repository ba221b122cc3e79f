#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/bytes.h"

namespace tolvi {

// Texts travel as the Base64 form of their UTF-8 bytes: in one line, with "+" and "/", filled up with "=".
class Base64Utils {
  public:
    static constexpr size_t EncodedSize(size_t size) { return (size + 2) / 3 * 4; }

    static engine::Bytes encode_bytes(std::string_view data);
    // Writes EncodedSize(data.size()) bytes.
    static void Encode(std::string_view data, uint8_t* encoded);

    // White space is ignored; bytes that are not UTF-8 become U+FFFD. Throws when it is no Base64.
    static std::string decode(engine::ByteView data, int32_t offset, int32_t length);
    static void Decode(engine::ByteView encoded, std::string& text);
    // Any bytes, at most three of four characters. Answers how many: none when it is no Base64, or has white
    // space.
    static size_t Decode(engine::ByteView encoded, uint8_t* data);
};

}  // namespace tolvi
