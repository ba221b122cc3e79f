#pragma once

#include <cstddef>

#include "engine/core/bytes.h"

namespace tolvi {

// Base64 by the vector instructions of this machine, if it has them.
extern const bool has_base64_vectors;

// Writes the whole Base64 form of at least 16 bytes.
void EncodeBase64ByVectors(engine::ByteView data, uint8_t* encoded);

struct Base64Decoded {
    size_t size = 0;  // 0 when the text was not digits alone, with up to two "=" behind them
    bool is_ascii = false;
};

// Writes what at least 16 characters stand for, and up to 6 more bytes that mean nothing.
Base64Decoded DecodeBase64ByVectors(engine::ByteView encoded, uint8_t* data);

}  // namespace tolvi
