#pragma once

#include <string>

namespace game {

// Where a battle takes the player, as its loading screen tells.
struct BattlePlace {
    std::string level;       // its name
    std::string mode, note;  // what that is called, and what it's like; empty where nothing is known
    std::string landscape;   // address

    // Of the battle that begins. Empty without one.
    static BattlePlace Next();
};

}  // namespace game
