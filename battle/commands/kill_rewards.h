#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/math/big_int.h"
#include "engine/math/fixed_vector.h"

namespace game {

// An enemy that died, and who is paid for it.
struct EnemyKill {
    int32_t attacker_session_id = 0;
    int32_t enemy_owner_session_id = 0;
    int32_t hero_smid = -1;  // -1 when no hero did it
    int32_t enemy_smid = 0;
    std::string enemy_config_id;
    int32_t enemy_type = 0;
    bool is_clone_enemy = false;
    int32_t coin = 0;
    int32_t soul = 0;
    engine::FixedVec3 pos;
};

// What a dead enemy is worth.
namespace InGameShopManager {

void EnemyDead(const EnemyKill& kill);
// What a player gets for the damage done to a gold boss. `place` is that among the players.
void AddGoldBossRes(int32_t session_id, std::string_view enemy_id, const engine::BigInt& damage,
                    int32_t place);

}  // namespace InGameShopManager

}  // namespace game
