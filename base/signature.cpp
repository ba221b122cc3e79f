/*
 * Signs bytes and checks signatures with Ed25519 through OpenSSL, and turns bytes into hexadecimal
 * text and back. Both functions for signatures read their key with BytesOfHex, then do all the
 * work in one call over the whole data. A bad key makes IsSignedBy answer false, but SignWith
 * throw.
 */
#include "base/signature.h"

#include <memory>
#include <openssl/crypto.h>
#include <openssl/evp.h>

#include "engine/core/error.h"

namespace tolvi {

namespace {

using Key = std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)>;
using Context = std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)>;

}  // namespace

bool IsSignedBy(const std::string& public_key, engine::ByteView data, engine::ByteView signature) {
    const engine::Bytes bytes = BytesOfHex(public_key);
    // The key has to be 32 bytes, from 64 digits. Text that gives another length, or none, leaves
    // `key` null.
    const Key key(EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, bytes.data(), bytes.size()),
                  EVP_PKEY_free);
    const Context context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    // Compared with 1 because OpenSSL reports failures as 0 or as negative numbers, which would
    // pass for true. The digest is null since Ed25519 does its own hashing.
    return key && context && EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
           EVP_DigestVerify(context.get(), signature.data(), signature.size(), data.data(), data.size()) == 1;
}

engine::Bytes SignWith(const std::string& private_key, engine::ByteView data) {
    const engine::Bytes bytes = BytesOfHex(private_key);
    const Key key(EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, bytes.data(), bytes.size()),
                  EVP_PKEY_free);
    const Context context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    engine::Bytes signature(64);
    // Goes in as the room there is and comes out as the length written; an Ed25519 signature
    // always fills the 64 bytes.
    size_t size = signature.size();
    if (!key || !context || EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key.get()) != 1 ||
        EVP_DigestSign(context.get(), signature.data(), &size, data.data(), data.size()) != 1) {
        engine::Throw(engine::ErrorKind::Argument, "this key can't sign");
    }
    return signature;
}

std::string HexText(engine::ByteView bytes) {
    constexpr std::string_view digits = "0123456789abcdef";
    std::string text;
    for (const uint8_t byte : bytes) {
        // The high half first: 0xA7 gives digits[10] and digits[7], \"a7\".
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

engine::Bytes BytesOfHex(const std::string& digits) {
    long size = 0;
    // OpenSSL allocates the result, so OPENSSL_free has to release it. The lambda is there because
    // OPENSSL_free is a macro and has no address.
    const std::unique_ptr<unsigned char, void (*)(unsigned char*)> bytes(
        OPENSSL_hexstr2buf(digits.c_str(), &size), [](unsigned char* all) { OPENSSL_free(all); });
    return bytes ? engine::Bytes(bytes.get(), bytes.get() + size) : engine::Bytes();
}

}  // namespace tolvi
