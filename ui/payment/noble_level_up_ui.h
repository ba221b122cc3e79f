#pragma once

#include <cstdint>

namespace game {

// Shows what the noble levels bring that the player has just reached, as a page of ResourcesTipUI.
struct NobleLevelUpUI {
    static void Open(int32_t oldLvl, int32_t lvl);
};

}  // namespace game
