#include "engine/bundles/ab_encypt_stream.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>
#include <openssl/evp.h>

#include "engine/core/bytes.h"
#include "engine/core/error.h"

namespace engine {

const std::string_view ABEncyptStream::Key = BUNDLE_KEY;
const std::string_view ABEncyptStream::IV = BUNDLE_VECTOR;
static_assert(sizeof BUNDLE_KEY == 17 && sizeof BUNDLE_VECTOR == 17, "both have 16 characters");

namespace {

constexpr size_t block_size = 16;
constexpr size_t most_blocks = 512;  // at once

using Blocks = std::array<uint8_t, block_size * most_blocks>;

// Each block is the initial vector with its own number in place of the last four bytes, the lowest first.
void WriteCounters(Blocks& blocks, size_t count, uint32_t first) {
    for (uint8_t* block = blocks.data(); count > 0; --count, ++first, block += block_size) {
        const uint32_t number = std::endian::native == std::endian::little ? first : __builtin_bswap32(first);
        std::memcpy(block, BUNDLE_VECTOR, 12);
        std::memcpy(block + 12, &number, sizeof number);
    }
}

}  // namespace

void ABEncyptStream::Transform(std::span<uint8_t> bytes, int64_t position) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 EVP_CIPHER_CTX_free);
    const auto require = [](int good) {
        if (!good) Throw(ErrorKind::InvalidOperation, "the bundle cipher fails");
    };
    require(EVP_EncryptInit_ex(cipher.get(), EVP_aes_128_ecb(), nullptr, AsBytes(Key).data(), nullptr));
    EVP_CIPHER_CTX_set_padding(cipher.get(), 0);

    Blocks masks;
    auto block = static_cast<uint32_t>(position / static_cast<int64_t>(block_size));
    auto index = static_cast<size_t>(position % static_cast<int64_t>(block_size));
    while (!bytes.empty()) {
        const size_t count = std::min(most_blocks, (index + bytes.size() + block_size - 1) / block_size);
        WriteCounters(masks, count, block);
        int written = 0;
        require(EVP_EncryptUpdate(cipher.get(), masks.data(), &written, masks.data(),
                                  static_cast<int>(count * block_size)));
        const size_t part = std::min(bytes.size(), count * block_size - index);
        for (size_t at = 0; at < part; ++at) bytes[at] ^= masks[index + at];
        bytes = bytes.subspan(part);
        block += static_cast<uint32_t>(count);
        index = 0;
    }
}

std::unique_ptr<ABEncyptStream> ABEncyptStream::CreateReadStream(const std::string& path) {
    auto stream = std::make_unique<ABEncyptStream>();
    stream->file_.open(path, std::ios::binary | std::ios::ate);
    stream->length_ = stream->file_.tellg();
    if (!stream->file_) return nullptr;
    return stream;
}

int64_t ABEncyptStream::Read(std::span<uint8_t> buffer) {
    const int64_t left = std::max<int64_t>(length_ - position_, 0);
    buffer = buffer.first(std::min(buffer.size(), static_cast<size_t>(left)));
    file_.seekg(position_);
    file_.read(reinterpret_cast<char*>(buffer.data()), static_cast<std::streamsize>(buffer.size()));
    if (!file_) return -1;
    Transform(buffer, position_);
    position_ += std::ssize(buffer);
    return std::ssize(buffer);
}

}  // namespace engine
