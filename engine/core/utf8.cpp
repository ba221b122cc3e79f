#include "engine/core/utf8.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>

namespace engine {

namespace {

struct Character {
    size_t size;  // of a broken one: the bytes that could still have begun a character, at least one
    bool valid;
};

// The character at the start of the text, which is not empty.
inline Character First(std::string_view text) {
    const auto byte = [&](size_t at) { return static_cast<uint8_t>(text[at]); };
    const uint8_t lead = byte(0);
    if (lead < 0x80) return {1, true};
    const auto continues = [&](size_t at) { return at < text.size() && (byte(at) & 0xC0) == 0x80; };
    // Most characters of the East.
    if (lead > 0xE0 && lead < 0xED && continues(1) && continues(2)) return {3, true};
    if (lead < 0xC2 || lead > 0xF4) return {1, false};

    // The second byte has a smaller range behind some leads: no overlong forms, surrogates or numbers too
    // large.
    uint8_t low = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    uint8_t high = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    const size_t size = lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
    for (size_t at = 1; at < size; ++at) {
        if (at == text.size() || byte(at) < low || byte(at) > high) return {at, false};
        low = 0x80;
        high = 0xBF;
    }
    return {size, true};
}

// Whether the text, of eight bytes at least, begins with two of the most common characters of the East.
inline bool BeginsWithTwoEastern(const char* text) {
    static_assert(std::endian::native == std::endian::little);
    uint64_t eight;
    std::memcpy(&eight, text, sizeof eight);
    const auto has_usual_lead = [](uint64_t byte) { return (byte & 0x0F) - 1 < 0x0C; };  // E1 to EC
    return (eight & 0xC0C0F0C0C0F0) == 0x8080E08080E0 && has_usual_lead(eight) && has_usual_lead(eight >> 24);
}

size_t ValidSize(std::string_view text) {
    size_t at = 0;
    while (at < text.size()) {
        // ASCII goes eight at a time. Near the end those before are looked at again.
        if (text.size() >= 8) {
            const size_t from = std::min(at, text.size() - 8);
            uint64_t eight;
            std::memcpy(&eight, text.data() + from, sizeof eight);
            const uint64_t others = (eight & 0x8080808080808080u) >> (8 * (at - from));
            if (others == 0) {
                at = from + 8;
                continue;
            }
            at += static_cast<size_t>(std::countr_zero(others) / 8);
        }
        // Other characters seldom come alone.
        while (text.size() - at >= 8 && BeginsWithTwoEastern(text.data() + at)) at += 6;
        if (at == text.size()) break;
        do {
            const Character character = First(text.substr(at));
            if (!character.valid) return at;
            at += character.size;
        } while (at < text.size() && static_cast<uint8_t>(text[at]) >= 0x80);
    }
    return at;
}

}  // namespace

bool IsUtf8(std::string_view text) {
    return ValidSize(text) == text.size();
}

std::string RepairUtf8(std::string_view text) {
    std::string repaired;
    while (true) {
        const size_t valid = ValidSize(text);
        repaired += text.substr(0, valid);
        text.remove_prefix(valid);
        if (text.empty()) return repaired;
        repaired += "\xEF\xBF\xBD";
        text.remove_prefix(First(text).size);
    }
}

size_t Utf16Units(std::string_view text) {
    size_t units = 0;
    for (const char character : text) {
        const auto byte = static_cast<uint8_t>(character);
        const bool continues = (byte & 0xC0) == 0x80;
        units += continues ? 0 : byte >= 0xF0 ? 2 : 1;
    }
    return units;
}

}  // namespace engine
