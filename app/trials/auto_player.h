#pragma once

#include <string>
#include <string_view>

namespace game {

class StartTimes;

// Plays like somebody new, with the pointer and the keys, until the game is in a state and its screen is
// there: makes an account, takes the first server, chooses a name. Throws when nothing goes on for a while.
// The times of the steps go there when they are kept; then it plays without a pause.
void PlayUntil(const std::string& state, StartTimes* times = nullptr);
// Then presses these widgets, one after the other, by their names: "shop_button,noble_button". Throws when
// one of them can't be pressed after some seconds.
void PressAll(std::string_view widgets);
// From now on the next battle is the one that the hall leads to, and all are hurried. If there is a folder, a
// picture goes there before each touch that a tutorial asks for: 001.png...
void BeLed(const std::string& folder);
// The next step of that, on the way to a state. Answers what was touched, or nothing when there is nothing to
// do at the moment.
std::string_view MakeMove(std::string_view towards = "GAME_STATE_MAIN");

}  // namespace game
