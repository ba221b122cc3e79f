/*
 * Enciphers and deciphers records on disk, and reads plain files for callers that cannot go on
 * without them. A saved text goes through Crypt into the file that PathOfRecord names; reading
 * goes the same way back and mends the UTF-8 at the end. Both directions ask StorageKeys for the
 * current keys at each call, so they must find the same ones. A failed cipher or disk shows in the
 * results of the record functions, while GetFiles, ReadAllBytes and ReadAllText throw.
 */
#include "base/storage/file_system.h"

#include <memory>
#include <openssl/crypto.h>
#include <openssl/evp.h>

#include "base/storage/storage_keys.h"
#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/utf8.h"

namespace tolvi {

using engine::ErrorKind;

namespace {

// Before anybody else starts the library, which would take itself down at exit: other threads still encipher
// and decipher then.
[[maybe_unused]] const int started_for_good = OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);

// The values are what EVP_CipherInit_ex takes for its direction, 1 to encrypt and 0 to decrypt, so
// they must stay.
enum class Direction { Decipher = 0, Encipher = 1 };

// AES-128 in CBC mode with PKCS#7 padding. Nothing when the data is no whole ciphertext, or one of another
// key.
std::optional<engine::Bytes> Crypt(engine::ByteView data, Direction direction) {
    const auto bytes = [](const std::string& text) { return engine::AsBytes(text).data(); };
    const StorageKeys& keys = StorageKeys::Current();
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 EVP_CIPHER_CTX_free);
    // Padding adds 1 to 16 bytes, so a text of 16 bytes becomes 32; the extra block leaves room
    // for that.
    engine::Bytes result(data.size() + EVP_MAX_BLOCK_LENGTH);
    int size = 0;
    int last_size = 0;
    if (!EVP_CipherInit_ex(cipher.get(), EVP_aes_128_cbc(), nullptr, bytes(keys.store_key),
                           bytes(keys.store_vector), static_cast<int>(direction)) ||
        !EVP_CipherUpdate(cipher.get(), result.data(), &size, data.data(), static_cast<int>(data.size())) ||
        !EVP_CipherFinal_ex(cipher.get(), result.data() + size, &last_size)) {
        return std::nullopt;
    }
    // For 20 bytes of text, the update gives one block of 16 and the final call the padded second
    // one, 16 more: the result is cut to 32.
    result.resize(static_cast<size_t>(size) + static_cast<size_t>(last_size));
    return result;
}

template <class Content>
Content Required(std::optional<Content> content, const std::string& path) {
    if (!content) engine::Throw(ErrorKind::Io, "could not read " + path);
    return std::move(*content);
}

}  // namespace

bool FileSystem::SaveEncryptionDB(const std::string& key, std::string_view data) {
    if (data.empty()) engine::Throw(ErrorKind::Argument, "plainText is empty");
    // Players choose some of the keys.
    if (!engine::IsPlainFileName(key)) engine::Throw(ErrorKind::Argument, "the key cannot be a file name");
    const std::optional<engine::Bytes> record = Crypt(engine::AsBytes(data), Direction::Encipher);
    if (record && engine::WriteFile(PathOfRecord(key), *record)) return true;
    engine::LogError("could not save the record ", key);
    return false;
}

std::optional<std::string> FileSystem::ReadEncryptionDB(const std::string& key) {
    // Saving throws for such a key; here it simply has no record, as SaveEncryptionDB cannot have
    // made one.
    if (!engine::IsPlainFileName(key)) return std::nullopt;
    const std::optional<engine::Bytes> record = engine::ReadFile(PathOfRecord(key));
    if (!record) return std::nullopt;
    const std::optional<engine::Bytes> text = Crypt(*record, Direction::Decipher);
    if (!text) return std::nullopt;
    return engine::RepairUtf8(engine::AsText(*text));
}

std::string FileSystem::PathOfRecord(const std::string& key) {
    return engine::Concat(engine::PersistentFolder(), "/en_save_db/", key);
}

std::vector<std::string> FileSystem::GetFiles(const std::string& folder) {
    if (!engine::FolderExists(folder)) engine::Throw(ErrorKind::Io, "there is no folder " + folder);
    std::vector<std::string> paths = engine::ListFiles(folder);
    for (std::string& name : paths) name = engine::Concat(folder, '/', name);
    return paths;
}

engine::Bytes FileSystem::ReadAllBytes(const std::string& path) {
    return Required(engine::ReadFile(path), path);
}

std::string FileSystem::ReadAllText(const std::string& path) {
    return Required(engine::ReadTextFile(path), path);
}

}  // namespace tolvi
