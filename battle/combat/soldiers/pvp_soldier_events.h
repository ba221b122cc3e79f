#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"
#include "battle/units/unit_records.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed.h"
#include "engine/math/fixed_vector.h"

namespace game {

struct CreateEnemyPrefab;

// The soul of a dead enemy on its way.
struct PVP_ENEMY_DEAD_SOULVO {
    bool is_blue = false;
    engine::FixedVec3 start_pos;
    engine::FixedVec3 end_pos;
};

struct PlayChongnengEffect {
    int32_t target_smid = 0;
    int32_t player_session_id = 0;
    UnitTransform transform;
    bool change = false;
};

// What screens show of the enemies of two sides that fight each other. A session id is that of the player on
// whose side an enemy walks.
namespace EVENT_DEFINE {

EVENT(INSTANTIATE_PVP_ENEMY, CreateEnemyPrefab)
EVENT(EFFECT_SOLDIER_DIZZY, int32_t, std::string)  // enemy, its row
EVENT(EFFECT_SINGLE_ADD_SHIELD, int32_t)           // enemy
EVENT(ECS_TRANSFORM_ANIMATION, int32_t, bool)      // enemy
inline constexpr auto& ECS_SOLDIER_TRANSFORM_ANIMATION = ECS_TRANSFORM_ANIMATION;
EVENT_FAMILY(PET_PLAY_ANIMATION, int32_t)  // by the enemy

// Bosses that eat, speak and charge others.
EVENT(PVP_ENEMY_DEAD_SOUL_BOSS, int32_t, PVP_ENEMY_DEAD_SOULVO)  // frames of the flight
EVENT(PVP_UPDATE_BOSS_HP, engine::BigInt, engine::BigInt)        // of how much
EVENT(PVP_SHOW_BOSS_HP, bool, engine::BigInt)
EVENT(PVP_OPEN_BOSS_TIP_UI, bool)
EVENT(PVP_SET_SKILL_BOSS_TIME, int32_t)  // the frame in which it ends
EVENT_FAMILY(SET_PET_SOUL_TARGET, engine::Fixed, engine::Fixed, engine::FixedVec3,
             engine::FixedVec3)                                            // seconds, height, from, to
EVENT(PVP_SOUL_CREATE_DIALLOG, int32_t, engine::FixedVec3, engine::Fixed)  // enemy, place, height
EVENT_FAMILY(PVP_SHOW_SOUL_MESSAGE, std::string)                           // by the enemy
EVENT(PVP_DOOR_EFFECT_SHOW, bool, int32_t)                                 // side, frames
EVENT(EFFECT_SOLDIER_CHONGNENG_ACTION_PLAY, PlayChongnengEffect)
EVENT(SHOW_CHARGING_BAR, bool)
EVENT_FAMILY(PVP_CHARGING, engine::BigInt)     // by session id: the energy that the pet gets
EVENT_FAMILY(PET_SET_LOCALSCALE)               // by session id: an orb of energy has reached the pet
EVENT_FAMILY(PET_RESET_LOCALSCALE)             // by session id: the pet has given all of it
EVENT(PET_UI_SHOW_SHANDIAN, bool)              // energy has arrived at a pet; on which side
EVENT(UI_PVP_CHARGE_UI_TIP, int32_t, int32_t)  // kind of advice, until which frame
EVENT(PVP_CHARGE_DOOR_EFFECT_SHOW, int32_t, engine::FixedVec3)  // session id, place
EVENT(PVP_CHARGE_DOOR_EFFECT_HIDE, int32_t, engine::FixedVec3)
EVENT_FAMILY(PVP_CHARGIN_EFFECT_CHANGE, int32_t)  // by session id: the boss that was charged
EVENT(PVP_ENEMY_DEAD_SOUL, PVP_ENEMY_DEAD_SOULVO)
EVENT(PVP_HP_CHANGE_UI)
// Session id, enemy, side, direction, size.
EVENT(ADD_PET_SOUL_MONSTER_MODEL, int32_t, int32_t, bool, engine::FixedVec3, engine::Fixed)
// Session id, enemy, place, direction, size.
EVENT(ADD_PET_SOUL_SMALL_MONSTER_MODEL, int32_t, int32_t, engine::FixedVec3, engine::FixedVec3, engine::Fixed)
EVENT(ADD_PET_SOUL_SMALL_TISHEN_MODEL, int32_t, int32_t, engine::FixedVec3, engine::FixedVec3, engine::Fixed)

}  // namespace EVENT_DEFINE

}  // namespace game
