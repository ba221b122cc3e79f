#pragma once

#include <string>

#include "engine/core/bytes.h"

// Signatures (Ed25519), whose keys are written as 64 hexadecimal digits.
namespace tolvi {

// Whether the owner of a public key has signed these bytes.
bool IsSignedBy(const std::string& public_key, engine::ByteView data, engine::ByteView signature);

// For whoever publishes. Throws when this is no key.
engine::Bytes SignWith(const std::string& private_key, engine::ByteView data);

std::string HexText(engine::ByteView bytes);
// Nothing for a text that is no row of pairs of digits.
engine::Bytes BytesOfHex(const std::string& digits);

}  // namespace tolvi
