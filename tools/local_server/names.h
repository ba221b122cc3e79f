#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "tools/local_server/refusals.h"

namespace game {

class Players;

// Checks a name or text that a player has typed for others to read, and returns it without blanks around it
// and without invisible characters. Returns an empty string if nothing is left, if it has more UTF-16 units
// than `longest`, or if it contains characters that can't be typed.
std::string NameIn(std::string_view written, size_t longest);

// Whether a player who looks for this part means that name. Capital letters make no difference.
bool HasInName(std::string_view name, std::string_view part);

// The reason why a player can't have this name, or Refused::No.
inline constexpr size_t longest_player_name = 14;
Refused WhyNotCalled(const Players& players, const std::string& name);

}  // namespace game
