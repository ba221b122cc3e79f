/*
 * Computes MD5 digests with OpenSSL; the text form hashes the bytes of the text and writes the
 * digest out through HexText.
 */
#include "base/md5_utils.h"

#include <openssl/evp.h>

#include "base/signature.h"
#include "engine/core/error.h"

namespace tolvi {

std::array<uint8_t, 16> MD5Utils::hex_md5(engine::ByteView data) {
    std::array<uint8_t, 16> digest;
    // EVP_Digest answers 0 on failure, and digest is not filled in beforehand, so it must not be
    // returned then.
    if (!EVP_Digest(data.data(), data.size(), digest.data(), nullptr, EVP_md5(), nullptr)) {
        engine::Throw(engine::ErrorKind::NotSupported, "this system has no MD5");
    }
    return digest;
}

std::string MD5Utils::hex_md5(std::string_view text) {
    return HexText(hex_md5(engine::AsBytes(text)));
}

}  // namespace tolvi
