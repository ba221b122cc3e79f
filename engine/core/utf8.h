#pragma once

#include <string>
#include <string_view>

namespace engine {

bool IsUtf8(std::string_view text);

// The same text with U+FFFD in place of everything that is not UTF-8.
std::string RepairUtf8(std::string_view text);

}  // namespace engine
