#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "tools/local_server/refusals.h"

namespace game {

class Players;

// What one player calls himself or something, and others read: as it's kept, without the blanks around what
// he has written, and signs that nobody sees. Empty: that is no name, since nothing else is there, it has
// more UTF-16 units than `longest`, or signs that nobody can type.
std::string NameIn(std::string_view written, size_t longest);

// Why no player can be called so, or Refused::No.
inline constexpr size_t longest_player_name = 14;
Refused WhyNotCalled(const Players& players, const std::string& name);

}  // namespace game
