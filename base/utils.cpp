#include "base/utils.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <ctime>
#include <limits>
#include <new>
#include <random>
#include <zlib.h>

#include "engine/core/error.h"

namespace tolvi {

namespace {

template <class Unit>
int64_t Since1970() {
    return std::chrono::duration_cast<Unit>(std::chrono::system_clock::now().time_since_epoch()).count();
}

// Local time in steps of 100 ns since the year 1.
int64_t LocalTicks() {
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
    constexpr int64_t ticks_until_1970 = 621'355'968'000'000'000;
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return ticks_until_1970 + Since1970<Ticks>() + local.tm_gmtoff * Ticks::period::den;
}

constexpr int gzip_format = 16 + MAX_WBITS;

z_stream StreamOver(engine::ByteView data) {
    if (data.size() > std::numeric_limits<uInt>::max()) {
        engine::Throw(engine::ErrorKind::Argument, "too much for one gzip stream");
    }
    z_stream stream{};
    stream.next_in = const_cast<Bytef*>(data.data());
    stream.avail_in = static_cast<uInt>(data.size());
    return stream;
}

// Makes room behind what the stream has written so far.
void Grow(engine::Bytes& output, size_t size, z_stream& stream) {
    const size_t written = stream.total_out;
    output.resize(size);
    stream.next_out = output.data() + written;
    stream.avail_out = static_cast<uInt>(std::min<size_t>(size - written, std::numeric_limits<uInt>::max()));
}

}  // namespace

int64_t Utils::GetCurrentSecond() {
    return Since1970<std::chrono::seconds>();
}

int64_t Utils::GetCurrentMillisecond() {
    return Since1970<std::chrono::milliseconds>();
}

std::string Utils::GuidTo16String() {
    std::random_device random;
    int64_t value = 1;
    for (int i = 0; i < 16; ++i) value *= static_cast<int64_t>(random() % 256) + 1;
    value -= LocalTicks();
    char digits[16];
    const auto end = std::to_chars(digits, digits + sizeof digits, static_cast<uint64_t>(value), 16).ptr;
    return std::string(digits, end);
}

engine::Bytes Utils::ByteArrayToGZip(engine::ByteView data) {
    z_stream stream = StreamOver(data);
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzip_format, 8, Z_DEFAULT_STRATEGY) !=
        Z_OK) {
        throw std::bad_alloc();
    }
    engine::Bytes packed;
    Grow(packed, deflateBound(&stream, stream.avail_in), stream);
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::optional<engine::Bytes> Utils::GZipToByteArray(engine::ByteView data, size_t most_bytes) {
    z_stream stream = StreamOver(data);
    if (inflateInit2(&stream, gzip_format) != Z_OK) throw std::bad_alloc();
    engine::Bytes unpacked;
    int state = Z_OK;
    while (state == Z_OK) {
        // One byte more than allowed tells a stream that just fits from one that does not.
        Grow(unpacked, std::min(unpacked.size() * 2 + 4096, most_bytes + 1), stream);
        state = inflate(&stream, Z_NO_FLUSH);
        if (stream.total_out > most_bytes) state = Z_BUF_ERROR;
    }
    unpacked.resize(stream.total_out);
    inflateEnd(&stream);
    if (state != Z_STREAM_END) return std::nullopt;
    return unpacked;
}

}  // namespace tolvi
