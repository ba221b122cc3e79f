#pragma once

#include <string>

namespace game {

// Plays like somebody new, with the pointer and the keys, until the game is in a state and its screen is
// there: makes an account, takes the first server, chooses a name. Throws when nothing goes on for a while.
void PlayUntil(const std::string& state);
// The next step of that, if there is one at the moment.
void MakeMove();

}  // namespace game
