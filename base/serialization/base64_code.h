#pragma once

#include <cstddef>
#include <span>

#include "engine/core/bytes.h"

namespace tolvi {

// Writes the Base64 form.
using EncodeBase64 = void(engine::ByteView data, uint8_t* encoded);

struct DecodedBase64 {
    size_t size = 0;  // 0 when the text is not whole groups of digits, the last of them filled up with "="
    bool is_ascii = false;
};
// Writes what a text stands for, and up to so many more bytes that mean nothing.
constexpr size_t decoded_base64_slack = 64;
using DecodeBase64 = DecodedBase64(engine::ByteView encoded, uint8_t* data);

// One way to do it, by instructions that not every machine has.
struct Base64Code {
    bool runs_here;
    EncodeBase64* encode;
    DecodeBase64* decode;
};

EncodeBase64 EncodeBase64Plainly;
DecodeBase64 DecodeBase64Plainly;

// All ways, the fastest first. The last one runs everywhere.
std::span<const Base64Code> Base64Codes();

}  // namespace tolvi
