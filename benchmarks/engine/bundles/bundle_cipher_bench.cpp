// A picture of 256 KB in a bundle, deciphered. The peer's counter runs the other way round, which changes
// nothing about the work.
#include <openssl/evp.h>

#include "benchmarks/pairs.h"
#include "engine/bundles/ab_encypt_stream.h"
#include "engine/core/bytes.h"

namespace {

using engine::ABEncyptStream;

constexpr size_t size = size_t{256} << 10;

void Ours(benchmark::State& state) {
    engine::Bytes picture(size);
    for (auto _ : state) {
        ABEncyptStream::Transform(picture);
        benchmark::DoNotOptimize(picture.data());
    }
}

void Peer(benchmark::State& state) {
    engine::Bytes picture(size);
    EVP_CIPHER_CTX* const cipher = EVP_CIPHER_CTX_new();
    int written = 0;
    for (auto _ : state) {
        EVP_EncryptInit_ex(cipher, EVP_aes_128_ctr(), nullptr, engine::AsBytes(ABEncyptStream::Key).data(),
                           engine::AsBytes(ABEncyptStream::IV).data());
        EVP_EncryptUpdate(cipher, picture.data(), &written, picture.data(), size);
        benchmark::DoNotOptimize(picture.data());
    }
    EVP_CIPHER_CTX_free(cipher);
}

}  // namespace

BENCHMARK_PAIR(bundle_cipher, Ours, Peer);
