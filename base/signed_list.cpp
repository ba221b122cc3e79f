/*
 * Writes and reads a signed text that names files with their SHA-256 digests, and compares files
 * with it. Sign puts the signature on the first line, over everything that follows it. Read checks
 * it over the same bytes before it parses any of them, and leaves it to the caller to compare
 * versions. FindChanged then needs just the digests and the files.
 */
#include "base/signed_list.h"

#include <openssl/evp.h>

#include "base/signature.h"
#include "engine/core/error.h"
#include "engine/core/text.h"

namespace tolvi {

using engine::AsBytes;

namespace {

constexpr std::string_view version_word = "version ";

std::string DigestOf(engine::ByteView data) {
    uint8_t digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(data.data(), data.size(), digest, &size, EVP_sha256(), nullptr))
        engine::Throw(engine::ErrorKind::NotSupported, "this system has no SHA-256");
    return HexText({digest, size});
}

// Takes a line, or what is up to a blank, out of the text.
std::string_view Take(std::string_view& text, char end) {
    // Without `end` in the text, find() gives npos and all of it is taken. From \"ab\\ncd\", the
    // first call takes \"ab\" and leaves \"cd\"; the next takes \"cd\" and leaves nothing.
    const size_t size = std::min(text.find(end), text.size());
    const std::string_view taken = text.substr(0, size);
    text.remove_prefix(std::min(size + 1, text.size()));
    return taken;
}

}  // namespace

std::string SignedList::Sign(const std::string& private_key, int32_t version, const Files& files) {
    std::string list = engine::Concat(version_word, version, '\n');
    // The map yields names in order, so the same files and version always give the same list to
    // sign.
    for (const auto& [name, data] : files) list += engine::Concat(DigestOf(data), ' ', name, '\n');
    return engine::Concat(HexText(SignWith(private_key, AsBytes(list))), '\n', list);
}

std::optional<SignedList> SignedList::Read(const std::string& public_key, std::string_view text) {
    // Take has moved `text` past the first line, so what remains is exactly what was signed.
    const std::string signature(Take(text, '\n'));
    if (!IsSignedBy(public_key, AsBytes(text), BytesOfHex(signature))) return {};
    SignedList list;
    const std::string_view first = Take(text, '\n');
    if (!first.starts_with(version_word) ||
        !engine::ParseNumber(first.substr(version_word.size()), list.version))
        return {};
    while (!text.empty()) {
        std::string_view line = Take(text, '\n');
        // Cuts the digest off the line, which leaves the name in `line`. Should a name come twice,
        // emplace keeps the first.
        const std::string_view digest = Take(line, ' ');
        list.digests.emplace(line, digest);
    }
    return list;
}

std::string SignedList::FindChanged(const Files& files) const {
    for (const auto& [name, digest] : digests) {
        const auto file = files.find(name);
        // The digests are compared as text, which works because Sign wrote them with the same
        // HexText, in small letters.
        if (file == files.end() || DigestOf(file->second) != digest) return name;
    }
    return {};
}

}  // namespace tolvi
