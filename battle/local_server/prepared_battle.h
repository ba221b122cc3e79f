#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/messages/tower.h"

namespace game {

// The next battle on this machine, as the states that prepare it have left it, and its player.
struct PreparedBattle {
    int32_t session_id = 0;
    std::string name;
    S2C_ImageInfo image;
    int32_t level = 0;  // of the account

    int32_t battle_level = 1;
    int32_t jskp_battle_level = 0;
    int32_t random_seed = 1;
    std::vector<int32_t> season_heroes;
    S2C_TowerEnterBattleNode tower;  // also for a stone
};

}  // namespace game
