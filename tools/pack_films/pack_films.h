#pragma once

#include <string>
#include <vector>

namespace game {

// Makes the films that films.txt of the content names, out of the art below the folder of its package, and
// samples of all that a film can be. What isn't wanted any more goes. Answers what had to be left out, a line
// for each. Throws when this machine can't make films.
std::vector<std::string> PackFilms(const std::string& content, const std::string& package,
                                   const std::string& folder);

}  // namespace game
