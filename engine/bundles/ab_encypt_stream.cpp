#include "engine/bundles/ab_encypt_stream.h"

#include <algorithm>
#include <array>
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
void WriteNumbers(Blocks& blocks, size_t count, uint32_t first) {
    for (size_t i = 0; i < count; ++i) {
        const uint32_t number = first + static_cast<uint32_t>(i);
        const uint8_t bytes[] = {static_cast<uint8_t>(number), static_cast<uint8_t>(number >> 8),
                                 static_cast<uint8_t>(number >> 16), static_cast<uint8_t>(number >> 24)};
        std::memcpy(&blocks[i * block_size + 12], bytes, sizeof bytes);
    }
}

void Combine(uint8_t* __restrict bytes, const uint8_t* __restrict masks, size_t count) {
    for (size_t i = 0; i < count; ++i) bytes[i] ^= masks[i];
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

    Blocks counters, masks;
    const size_t most = std::min(most_blocks, bytes.size() / block_size + 2);
    for (size_t i = 0; i < most; ++i) std::memcpy(&counters[i * block_size], BUNDLE_VECTOR, 12);
    auto block = static_cast<uint32_t>(position / static_cast<int64_t>(block_size));
    auto index = static_cast<size_t>(position % static_cast<int64_t>(block_size));
    while (!bytes.empty()) {
        const size_t count = std::min(most_blocks, (index + bytes.size() + block_size - 1) / block_size);
        WriteNumbers(counters, count, block);
        int written = 0;
        require(EVP_EncryptUpdate(cipher.get(), masks.data(), &written, counters.data(),
                                  static_cast<int>(count * block_size)));
        const size_t part = std::min(bytes.size(), count * block_size - index);
        Combine(bytes.data(), masks.data() + index, part);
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
