// The vector instructions of x86 processors.
#if defined(__x86_64__)

#include <array>
#include <immintrin.h>

#include "base/serialization/base64_code.h"

#define SSSE3 __attribute__((target("ssse3")))
#define AVX512 __attribute__((target("avx512f,avx512bw,avx512vbmi,bmi2")))

namespace tolvi {

namespace {

// SSSE3, which nearly every processor has: 12 bytes and 16 digits at a time. The last step of a text overlaps
// the one before it, so that there is no rest.

using Lanes = std::array<uint8_t, 16>;

SSSE3 __m128i Load(const uint8_t* bytes) {
    return _mm_loadu_si128(reinterpret_cast<const __m128i*>(bytes));
}
SSSE3 void Store(uint8_t* bytes, __m128i vector) {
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

SSSE3 __m128i ToDigits(__m128i bytes, const Lanes& groups) {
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
SSSE3 bool FromDigits(__m128i digits, uint8_t* data, __m128i& seen) {
    const __m128i low_half = _mm_set1_epi8(0x0F);
    const __m128i row = _mm_and_si128(_mm_srli_epi32(digits, 4), low_half);
    const __m128i column = _mm_and_si128(digits, low_half);

    // The character table has 16 rows of 16. Rows with digits in the same columns share a bit: 1 for + and /,
    // 2 for 0-9, 4 for A-O and a-o, 8 for P-Z and p-z. Each column knows for which of these it has none.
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

SSSE3 void EncodeBySsse3(engine::ByteView data, uint8_t* encoded) {
    if (data.size() < 16) return EncodeBase64Plainly(data, encoded);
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

SSSE3 DecodedBase64 DecodeBySsse3(engine::ByteView encoded, uint8_t* data) {
    if (encoded.size() < 16) return DecodeBase64Plainly(encoded, data);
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

// AVX-512 VBMI: 48 bytes and 64 digits at a time, and the last step of a text takes just what is left.

template <size_t size>
struct alignas(64) Table {
    uint8_t bytes[size];
};
constexpr auto digit_of_value = [] {
    Table<64> table{};
    for (uint8_t value = 0; value < 64; ++value) {
        const int distance = value < 26 ? 'A' : value < 52 ? 'a' - 26 : '0' - 52;
        table.bytes[value] = static_cast<uint8_t>(value == 62 ? '+' : value == 63 ? '/' : value + distance);
    }
    return table;
}();
constexpr auto value_of_digit = [] {
    Table<128> table{};
    for (uint8_t& value : table.bytes) value = 0x80;
    for (uint8_t value = 0; value < 64; ++value) table.bytes[digit_of_value.bytes[value]] = value;
    return table;
}();
// Three bytes a b c become b a c b, where each digit finds its bits side by side.
constexpr auto spread = [] {
    Table<64> table{};
    for (size_t at = 0; at < 64; ++at) {
        table.bytes[at] = static_cast<uint8_t>(at / 4 * 3 + std::array{1, 0, 2, 1}[at % 4]);
    }
    return table;
}();
// The lower three bytes of every four, the highest first, and then the highest of four, which is 0.
constexpr auto packed = [] {
    Table<64> table{};
    for (uint8_t& from : table.bytes) from = 3;
    for (size_t at = 0; at < 48; ++at) table.bytes[at] = static_cast<uint8_t>(at / 3 * 4 + 2 - at % 3);
    return table;
}();

AVX512 __m512i LoadTable(const void* table) {
    return _mm512_load_si512(table);
}
AVX512 __mmask64 First(size_t count) {
    return _bzhi_u64(~uint64_t{0}, static_cast<unsigned>(count));
}

AVX512 void EncodeByAvx512(engine::ByteView data, uint8_t* encoded) {
    for (size_t at = 0; at < data.size(); at += 48, encoded += 64) {
        const size_t size = std::min<size_t>(data.size() - at, 48);
        __m512i bytes = _mm512_maskz_loadu_epi8(First(size), data.data() + at);
        bytes = _mm512_permutexvar_epi8(LoadTable(&spread), bytes);
        // Takes eight bits from each of these places. The digits look at the lower six.
        bytes = _mm512_multishift_epi64_epi8(_mm512_set1_epi64(0x3036242A1016040A), bytes);
        const __m512i digits = _mm512_permutexvar_epi8(bytes, LoadTable(&digit_of_value));
        const __m512i padded = _mm512_mask_mov_epi8(_mm512_set1_epi8('='), First((size * 4 + 2) / 3), digits);
        _mm512_mask_storeu_epi8(encoded, First((size + 2) / 3 * 4), padded);
    }
}

// Makes bytes of the digits of the mask and adds them to `seen`. What is no digit leaves its highest bit in
// `wrong`.
AVX512 void FromDigits(const uint8_t* digits, __mmask64 mask, uint8_t* data, __m512i& seen, __m512i& wrong) {
    const __m512i loaded = _mm512_mask_loadu_epi8(_mm512_set1_epi8('A'), mask, digits);
    const __m512i values =
        _mm512_permutex2var_epi8(LoadTable(&value_of_digit), loaded, LoadTable(&value_of_digit.bytes[64]));
    // The table reaches no further than ASCII.
    wrong = _mm512_ternarylogic_epi64(wrong, loaded, values, 0xFE);
    const __m512i pairs = _mm512_maddubs_epi16(values, _mm512_set1_epi32(0x01400140));
    const __m512i groups = _mm512_madd_epi16(pairs, _mm512_set1_epi32(0x00011000));
    const __m512i bytes = _mm512_permutexvar_epi8(LoadTable(&packed), groups);
    _mm512_storeu_si512(data, bytes);
    seen = _mm512_or_si512(seen, bytes);
}

AVX512 DecodedBase64 DecodeByAvx512(engine::ByteView encoded, uint8_t* data) {
    if (encoded.empty() || encoded.size() % 4 != 0) return {};
    const size_t pads = encoded.back() != '=' ? 0 : encoded[encoded.size() - 2] != '=' ? 1 : 2;
    __m512i seen = _mm512_setzero_si512();
    __m512i wrong = _mm512_setzero_si512();
    const uint8_t* digits = encoded.data();
    size_t left = encoded.size() - pads;
    for (; left > 64; left -= 64, digits += 64, data += 48)
        FromDigits(digits, ~__mmask64{0}, data, seen, wrong);
    FromDigits(digits, First(left), data, seen, wrong);
    if (_mm512_movepi8_mask(wrong) != 0) return {};
    return {encoded.size() / 4 * 3 - pads, _mm512_movepi8_mask(seen) == 0};
}

}  // namespace

std::span<const Base64Code> Base64Codes() {
    __builtin_cpu_init();
    const bool has_avx512 = __builtin_cpu_supports("avx512bw") && __builtin_cpu_supports("avx512vbmi") &&
                            __builtin_cpu_supports("bmi2");
    static const Base64Code codes[] = {
        {has_avx512, EncodeByAvx512, DecodeByAvx512},
        {__builtin_cpu_supports("ssse3") != 0, EncodeBySsse3, DecodeBySsse3},
        {true, EncodeBase64Plainly, DecodeBase64Plainly},
    };
    return codes;
}

}  // namespace tolvi

#endif
