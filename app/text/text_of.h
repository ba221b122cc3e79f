#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace game {

// A text in the player's language, with values in place of {0}, {1}...
std::string TextOf(std::string_view key, const std::vector<std::string>& values = {});

}  // namespace game
