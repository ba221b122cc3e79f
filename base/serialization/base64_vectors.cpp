#include "base/serialization/base64_vectors.h"

#if defined(__x86_64__)

#include <array>
#include <immintrin.h>

#define VECTORS __attribute__((target("ssse3")))

namespace tolvi {

const bool has_base64_vectors = [] {
    __builtin_cpu_init();
    return __builtin_cpu_supports("ssse3") != 0;
}();

namespace {

using Lanes = std::array<uint8_t, 16>;

VECTORS __m128i Load(const uint8_t* bytes) {
    return _mm_loadu_si128(reinterpret_cast<const __m128i*>(bytes));
}
VECTORS void Store(uint8_t* bytes, __m128i vector) {
    _mm_storeu_si128(reinterpret_cast<__m128i*>(bytes), vector);
}

// Where the twelve bytes to encode lie among sixteen: three bytes a b c become b a c b, so that either half
// holds the bits of two digits. Bytes past the end are zero.
constexpr Lanes GroupsFrom(uint8_t first) {
    Lanes lanes{};
    for (uint8_t lane = 0; lane < 16; ++lane) {
        const uint8_t from = static_cast<uint8_t>(first + lane / 4 * 3 + std::array{1, 0, 2, 1}[lane % 4]);
        lanes[lane] = from < 16 ? from : 0x80;
    }
    return lanes;
}
constexpr Lanes groups_at_front = GroupsFrom(0);
// By how many bytes the last group lacks.
constexpr Lanes groups_at_back[] = {GroupsFrom(4), GroupsFrom(5), GroupsFrom(6)};

VECTORS __m128i ToDigits(__m128i bytes, const Lanes& groups) {
    bytes = _mm_shuffle_epi8(bytes, Load(groups.data()));
    // Multiplying shifts each half by its own distance.
    const __m128i odd =
        _mm_mulhi_epu16(_mm_and_si128(bytes, _mm_set1_epi32(0x0FC0FC00)), _mm_set1_epi32(0x04000040));
    const __m128i even =
        _mm_mullo_epi16(_mm_and_si128(bytes, _mm_set1_epi32(0x003F03F0)), _mm_set1_epi32(0x01000010));
    const __m128i values = _mm_or_si128(odd, even);

    // Digits come in runs, each with one distance between value and character. The runs get the numbers
    // 0 for a-z, 1 to 10 for 0-9, 11 for +, 12 for / and 13 for A-Z.
    const __m128i is_upper = _mm_cmplt_epi8(values, _mm_set1_epi8(26));
    const __m128i run =
        _mm_or_si128(_mm_subs_epu8(values, _mm_set1_epi8(51)), _mm_and_si128(is_upper, _mm_set1_epi8(13)));
    const __m128i distances =
        _mm_setr_epi8('a' - 26, '0' - 52, '0' - 52, '0' - 52, '0' - 52, '0' - 52, '0' - 52, '0' - 52,
                      '0' - 52, '0' - 52, '0' - 52, '+' - 62, '/' - 63, 'A', 0, 0);
    return _mm_add_epi8(values, _mm_shuffle_epi8(distances, run));
}

// Makes 12 bytes of 16 digits and adds them to `seen`. Answers false when not all are digits.
VECTORS bool FromDigits(__m128i digits, uint8_t* data, __m128i& seen) {
    const __m128i low_half = _mm_set1_epi8(0x0F);
    const __m128i row = _mm_and_si128(_mm_srli_epi32(digits, 4), low_half);
    const __m128i column = _mm_and_si128(digits, low_half);

    // The character table has 16 rows of 16. Rows with digits in the same columns share a bit, and each
    // column knows for which of them it has none: 1 for + and /, 2 for 0-9, 4 for A-O and a-o, 8 for P-Z and
    // p-z.
    const __m128i kind_of_row = _mm_setr_epi8(16, 16, 1, 2, 4, 8, 4, 8, 16, 16, 16, 16, 16, 16, 16, 16);
    const __m128i none_in_column = _mm_setr_epi8(0x15, 0x11, 0x11, 0x11, 0x11, 0x11, 0x11, 0x11, 0x11, 0x11,
                                                 0x13, 0x1A, 0x1B, 0x1B, 0x1B, 0x1A);
    const __m128i wrong =
        _mm_and_si128(_mm_shuffle_epi8(kind_of_row, row), _mm_shuffle_epi8(none_in_column, column));
    if (_mm_movemask_epi8(_mm_cmpeq_epi8(wrong, _mm_setzero_si128())) != 0xFFFF) return false;

    // The digits of a row have one distance to their values, but for the slash: it uses row 1, which is free.
    const __m128i distances = _mm_setr_epi8(0, 63 - '/', 62 - '+', 52 - '0', -'A', -'A', 26 - 'a', 26 - 'a',
                                            0, 0, 0, 0, 0, 0, 0, 0);
    const __m128i is_slash = _mm_cmpeq_epi8(digits, _mm_set1_epi8('/'));
    const __m128i values = _mm_add_epi8(digits, _mm_shuffle_epi8(distances, _mm_add_epi8(row, is_slash)));

    // Joins pairs to 12 bits, and those to 24.
    const __m128i pairs = _mm_maddubs_epi16(values, _mm_set1_epi32(0x01400140));
    const __m128i groups = _mm_madd_epi16(pairs, _mm_set1_epi32(0x00011000));
    const __m128i bytes =
        _mm_shuffle_epi8(groups, _mm_setr_epi8(2, 1, 0, 6, 5, 4, 10, 9, 8, 14, 13, 12, -1, -1, -1, -1));
    Store(data, bytes);
    seen = _mm_or_si128(seen, bytes);
    return true;
}

// Turns "=" at the end into "A", a zero, by how many there are.
constexpr uint8_t pad = '=' ^ 'A';
constexpr Lanes without_pads[] = {{},
                                  {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, pad},
                                  {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, pad, pad}};

}  // namespace

VECTORS void EncodeBase64ByVectors(engine::ByteView data, uint8_t* encoded) {
    const size_t size = (data.size() + 2) / 3 * 4;
    Store(encoded, ToDigits(Load(data.data()), groups_at_front));
    size_t written = 16;
    for (size_t end = 24; end < data.size(); end += 12, written += 16) {
        Store(encoded + written, ToDigits(Load(data.data() + end - 16), groups_at_back[0]));
    }
    // The last block overlaps the one before it.
    const size_t lacking = size / 4 * 3 - data.size();
    Store(encoded + size - 16, ToDigits(Load(data.data() + data.size() - 16), groups_at_back[lacking]));
    if (lacking > 0) encoded[size - 1] = '=';
    if (lacking > 1) encoded[size - 2] = '=';
}

VECTORS Base64Decoded DecodeBase64ByVectors(engine::ByteView encoded, uint8_t* data) {
    if (encoded.size() % 4 != 0) return {};
    const size_t size = encoded.size() / 4 * 3;
    __m128i seen = _mm_setzero_si128();
    uint8_t* block = data;
    for (size_t at = 0; at + 16 < encoded.size(); at += 16, block += 12) {
        if (!FromDigits(Load(encoded.data() + at), block, seen)) return {};
    }
    // The last block overlaps the one before it.
    const size_t pads = encoded.back() != '=' ? 0 : encoded[encoded.size() - 2] != '=' ? 1 : 2;
    const __m128i digits =
        _mm_xor_si128(Load(encoded.data() + encoded.size() - 16), Load(without_pads[pads].data()));
    if (!FromDigits(digits, data + size - 12, seen)) return {};
    return {size - pads, _mm_movemask_epi8(seen) == 0};
}

}  // namespace tolvi

#else

namespace tolvi {

const bool has_base64_vectors = false;
void EncodeBase64ByVectors(engine::ByteView, uint8_t*) {}
Base64Decoded DecodeBase64ByVectors(engine::ByteView, uint8_t*) {
    return {};
}

}  // namespace tolvi

#endif
