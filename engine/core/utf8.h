#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

bool IsUtf8(std::string_view text);

// The same text with U+FFFD in place of everything that is not UTF-8.
std::string RepairUtf8(std::string_view text);

// Takes the first character off a text that is UTF-8 and not empty.
inline char32_t TakeCharacter(std::string_view& text) {
    const auto lead = static_cast<uint8_t>(text[0]);
    const size_t size = lead < 0x80 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
    char32_t code = size == 1 ? lead : lead & (0x7F >> size);
    for (size_t i = 1; i < size; ++i) code = code << 6 | (static_cast<uint8_t>(text[i]) & 0x3F);
    text.remove_prefix(size);
    return code;
}

// How long a UTF-8 text is in UTF-16, in which servers count.
size_t Utf16Units(std::string_view text);

}  // namespace engine
