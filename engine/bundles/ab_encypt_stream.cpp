#include "engine/bundles/ab_encypt_stream.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>
#include <openssl/evp.h>
#if defined(__x86_64__)
#include <immintrin.h>
#endif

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

void Combine(uint8_t* bytes, const uint8_t* masks, size_t count) {
    using Word = uint64_t __attribute__((vector_size(block_size)));  // a block at a time
    for (; count >= sizeof(Word); bytes += sizeof(Word), masks += sizeof(Word), count -= sizeof(Word)) {
        Word word, mask;
        std::memcpy(&word, bytes, sizeof word);
        std::memcpy(&mask, masks, sizeof mask);
        word ^= mask;
        std::memcpy(bytes, &word, sizeof word);
    }
    for (; count > 0; --count) *bytes++ ^= *masks++;
}

#if defined(__x86_64__)
#define AES __attribute__((target("aes")))

using Lane = __m128i;

template <int constant>
AES Lane NextKey(Lane key) {
    const Lane turned = _mm_shuffle_epi32(_mm_aeskeygenassist_si128(key, constant), 0xFF);
    for (int word = 0; word < 3; ++word) key = _mm_xor_si128(key, _mm_slli_si128(key, 4));
    return _mm_xor_si128(key, turned);
}

// Where the processor has instructions for the cipher, bytes and masks are combined in the same pass, eight
// blocks at a time. Answers how many bytes are done.
AES size_t TransformByProcessor(std::span<uint8_t> bytes, uint32_t block) {
    constexpr size_t lanes = 8;
    if (!__builtin_cpu_supports("aes")) return 0;
    Lane keys[11];
    std::memcpy(keys, BUNDLE_KEY, block_size);
    keys[1] = NextKey<0x01>(keys[0]);
    keys[2] = NextKey<0x02>(keys[1]);
    keys[3] = NextKey<0x04>(keys[2]);
    keys[4] = NextKey<0x08>(keys[3]);
    keys[5] = NextKey<0x10>(keys[4]);
    keys[6] = NextKey<0x20>(keys[5]);
    keys[7] = NextKey<0x40>(keys[6]);
    keys[8] = NextKey<0x80>(keys[7]);
    keys[9] = NextKey<0x1B>(keys[8]);
    keys[10] = NextKey<0x36>(keys[9]);

    Lane vector;
    std::memcpy(&vector, BUNDLE_VECTOR, block_size);
    vector = _mm_and_si128(vector, _mm_setr_epi32(-1, -1, -1, 0));
    size_t done = 0;
    for (; bytes.size() - done >= lanes * block_size; done += lanes * block_size) {
        Lane masks[lanes];
#pragma GCC unroll 8  // the masks must stay in registers
        for (Lane& mask : masks) {
            const Lane counter = _mm_or_si128(vector, _mm_setr_epi32(0, 0, 0, static_cast<int>(block++)));
            mask = _mm_xor_si128(counter, keys[0]);
        }
        for (int round = 1; round < 10; ++round) {
#pragma GCC unroll 8
            for (Lane& mask : masks) mask = _mm_aesenc_si128(mask, keys[round]);
        }
        auto* const place = reinterpret_cast<Lane*>(bytes.data() + done);
#pragma GCC unroll 8
        for (size_t lane = 0; lane < lanes; ++lane) {
            // The last round ends by adding its key: the bytes are added with it.
            const Lane key = _mm_xor_si128(keys[10], _mm_loadu_si128(place + lane));
            _mm_storeu_si128(place + lane, _mm_aesenclast_si128(masks[lane], key));
        }
    }
    return done;
}
#else
size_t TransformByProcessor(std::span<uint8_t>, uint32_t) {
    return 0;
}
#endif

}  // namespace

void ABEncyptStream::Transform(std::span<uint8_t> bytes, int64_t position) {
    if (position % static_cast<int64_t>(block_size) == 0) {
        const size_t done =
            TransformByProcessor(bytes, static_cast<uint32_t>(position / static_cast<int64_t>(block_size)));
        bytes = bytes.subspan(done);
        position += static_cast<int64_t>(done);
        if (bytes.empty()) return;
    }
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
