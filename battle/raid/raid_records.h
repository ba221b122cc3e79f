#pragma once

#include <cstdint>
#include <map>

#include "engine/math/big_int.h"

namespace game {

// What the dragon of a raid does. Scripts know it by these numbers.
enum class DragonState : int32_t { NONE = -1, ENTRY = 0, LEAVE = 1, INVINCIBLE = 2, ROAR = 3, STAND = 4 };

// Only players of its colour can hurt a boss.
enum class RaidPlayerColor : int32_t { NONE = 0, BLACK = 1, WHITE = 2 };

enum class RaidRoomState : int32_t { NONE = 0, STARTED = 1, END = 2, WIN = 3 };

// Where the crystal of a seat stands, and where it is seen to fall. All zero for a player without one.
struct CrystalPos {
    int32_t session_id = 0;
    bool is_blue = false;
    float x = 0, z = 0;
    float destroy_x = 0, destroy_z = 0;
};

// A boss, or a clone of one, as all rooms know it. The same enemy id may be there in several rooms.
struct P3EnemyVO {
    int32_t smid = 0;
    int32_t session_id = 0;  // whose it is
    int32_t room_index = 0;
    engine::BigInt current_hp, total_hp;
    int32_t pos_index = 0;  // seat of the owner, or group of doors
    bool is_dead = false;
    engine::BigInt init_shield, current_shield;
};

// How a room takes over the two dragons of another one.
struct P3SwitchStateVO {
    int32_t phase_3_index = 0;
    std::map<int32_t, int32_t> debuff;  // values by buff type
    engine::BigInt boss_hp_0, boss_hp_1;
    int32_t next_change_boss_room_index_time_index = 0;  // frame
};

// An enemy that has to fall before a cannon fires.
struct CannonReadyBoss {
    int32_t boss_smid = 0;
    engine::BigInt current_hp, total_hp;
};

}  // namespace game
