#pragma once

#include <cstdint>

#include "engine/math/big_int.h"

namespace game {

// For whoever shows the number of a hit ("DAMAGE_TIPS").
struct DamageTips {
    int32_t tip_type = 0;  // the player's setting; -1 for a hit on a city
    int32_t target_smid = 0;
    int32_t hero_smid = 0;  // -1 for a hit on a city
    float x = 0, y = 0, z = 0;
    engine::BigInt damage;    // -1: missed
    int32_t damage_type = 0;  // the type bits times 2, and 1 for a critical hit
    bool is_charge_boss = false;
    bool is_shield = false;  // the shield took it all
};

}  // namespace game
