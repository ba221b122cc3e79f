#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/bytes.h"

namespace tolvi {

// Files that count only together, as their publisher has listed and signed them: nobody else can exchange
// one, nor bring back an older version of all.
//
//     <signature, 128 digits>
//     version 3
//     <SHA-256, 64 digits> yvk_code.bytes
//     <SHA-256, 64 digits> gifts.bytes
struct SignedList {
    int32_t version = 0;
    std::map<std::string, std::string, std::less<>> digests;  // by name

    using Files = std::map<std::string, engine::ByteView, std::less<>>;
    // The key as in signature.h. Names have no blanks.
    static std::string Sign(const std::string& private_key, int32_t version, const Files& files);
    // Nothing for a list that the owner of the key hasn't signed.
    static std::optional<SignedList> Read(const std::string& public_key, std::string_view text);

    // The first listed file that is missing here, or another one; empty when all are as they should be.
    std::string FindChanged(const Files& files) const;
};

}  // namespace tolvi
