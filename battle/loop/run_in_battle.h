#pragma once

#include <functional>

namespace game {

// The one door into a running battle for the main thread: the call waits for the next pause between two
// frames. Without a thread of its own, and on it, the battle is called at once. A battle that ends first
// never gets it.
//
//     RunInBattle([] { InGameShopManager::QuitGame(session_id); });
void RunInBattle(std::function<void()> call);

}  // namespace game
