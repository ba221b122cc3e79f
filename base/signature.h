#pragma once

#include <string>

#include "engine/core/bytes.h"

namespace tolvi {

// Whether the owner of a key has signed these bytes (Ed25519). The public key is written as 64 hexadecimal
// digits.
bool IsSignedBy(const std::string& public_key, engine::ByteView data, engine::ByteView signature);

}  // namespace tolvi
