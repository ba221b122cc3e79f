#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

bool IsUtf8(std::string_view text);

// The same text with U+FFFD in place of everything that is not UTF-8.
std::string RepairUtf8(std::string_view text);

// How long a UTF-8 text is in UTF-16, in which servers count.
size_t Utf16Units(std::string_view text);

}  // namespace engine
