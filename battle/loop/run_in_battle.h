#pragma once

#include <functional>

namespace game {

// The one door into a running battle for the main thread: the call waits for the next pause between two
// frames. Without a thread of its own, and on it, the battle is called at once. A battle that ends first
// never gets it.
//
//     RunInBattle([] { InGameShopManager::QuitGame(session_id); });
void RunInBattle(std::function<void()> call);
// The same, and the main thread waits until it's done: for what changes tables that screens read all the
// time. False when the battle has no pause for too long; then it won't be called any more.
bool RunInPause(std::function<void()> call);

}  // namespace game
