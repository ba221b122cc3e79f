#pragma once

#include <cstddef>

#include "engine/core/bytes.h"

namespace tolvi {

// Base64 by the vector instructions of this machine. Both answer 0, and count for nothing, when it has none
// or when the bytes are not for them: fewer than 16, or not digits alone with up to two "=" behind them.

// Writes the whole Base64 form and answers its size.
size_t EncodeBase64ByVectors(engine::ByteView data, uint8_t* encoded);

// Writes what the text stands for and up to 6 more bytes that mean nothing. Answers the size without those.
size_t DecodeBase64ByVectors(engine::ByteView encoded, uint8_t* data);

}  // namespace tolvi
