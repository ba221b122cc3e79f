#include "base/signature.h"

#include <memory>
#include <openssl/crypto.h>
#include <openssl/evp.h>

namespace tolvi {

bool IsSignedBy(const std::string& public_key, engine::ByteView data, engine::ByteView signature) {
    long size = 0;
    const std::unique_ptr<unsigned char, void (*)(unsigned char*)> bytes(
        OPENSSL_hexstr2buf(public_key.c_str(), &size), [](unsigned char* digits) { OPENSSL_free(digits); });
    if (!bytes) return false;
    const std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> key(
        EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, bytes.get(), static_cast<size_t>(size)),
        EVP_PKEY_free);
    const std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    return key && context && EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
           EVP_DigestVerify(context.get(), signature.data(), signature.size(), data.data(), data.size()) == 1;
}

}  // namespace tolvi
