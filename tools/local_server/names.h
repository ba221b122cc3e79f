#pragma once

#include <string>
#include <string_view>

namespace game {

// A name as it's kept: without the blanks around what somebody has written. Empty: nothing else is there.
inline std::string NameIn(std::string_view written) {
    constexpr std::string_view blanks = " \t\r\n";
    const size_t first = written.find_first_not_of(blanks);
    if (first == std::string_view::npos) return {};
    return std::string(written.substr(first, written.find_last_not_of(blanks) + 1 - first));
}

}  // namespace game
