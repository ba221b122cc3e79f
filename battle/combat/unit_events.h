#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"
#include "engine/core/ref.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed.h"
#include "engine/math/fixed_vector.h"

namespace tolvi::navmesh {
class TSPath;
}

namespace game {

class BasicHero;
struct BuffEdgeID;
struct CreateEnemyPrefab;
struct CreateSummonSoilderPrefab;

// What heroes, enemies, pets and summons tell: each other at once, the screens later. Families are named by
// the unit's id.
namespace EVENT_DEFINE {

// A unit has come into an area, or left it, by the area's id.
EVENT_FAMILY(ON_COLLISION_ATTACK_RANGE, int32_t)
EVENT_FAMILY(ON_SEPARATION_ATTACK_RANGE, int32_t)
EVENT_FAMILY(ON_COLLISION_SKILL_RANGE, int32_t)
EVENT_FAMILY(ON_SEPARATION_SKILL_RANGE, int32_t)
EVENT_FAMILY(ON_COLLISION_SKILL, int32_t)
EVENT_FAMILY(ON_SEPARATION_SKILL, int32_t)
EVENT_FAMILY(ON_COLLISION_BUFF, int32_t)
EVENT_FAMILY(ON_SEPARATION_BUFF, int32_t)
EVENT_FAMILY(ON_COLLISION_PET, int32_t)
EVENT_FAMILY(ON_SEPARATION_PET, int32_t)

// For a hero.
EVENT_FAMILY(ENEMY_DEAD_CALL_BACK, int32_t, int32_t, int32_t, int32_t)  // enemy, its type, gold, souls
EVENT_FAMILY(HERO_SUMMON_COUNT_CHANGE, int32_t)                         // by how many
EVENT_FAMILY(SUMMON_DEAD_CALL_BACK, int32_t)                            // the summon
EVENT_FAMILY(ENEMY_DIZZY_HERO_CALL_BACK, int32_t)                       // frames
EVENT_FAMILY(ENEMY_FREEZE_HERO_CALL_BACK, int32_t)                      // the enemy that does it
EVENT_FAMILY(EVENT_SILENCE_HERO_CALL_BACK, int32_t)                     // frames
EVENT_FAMILY(ENEMY_AB_MP_HERO_CALL_BACK, engine::Fixed)                 // the part of its mp that it loses
EVENT(GAME_EVENT_UPDATE_BUFF_CACHE, int32_t, int32_t)  // the sum of a unit's buffs of one TriggerBuffType
// For a pipeline of triggers: whether it was added, its edge, its id.
EVENT_FAMILY(GAME_EVENT_BUFF_CHANGE, bool, BuffEdgeID, int64_t)
EVENT_FAMILY(SEND_PET_MOVE, tolvi::navmesh::TSPath)

// A hero that comes (true) or goes.
EVENT(HERO_SYSTEM, engine::Ref<BasicHero>, bool)
EVENT(HERO_MODE_ADD, int32_t)
EVENT(HERO_MODE_DELETE, int32_t)
EVENT_FAMILY(HERO_MODE_SET_POSITION, engine::FixedVec3)
EVENT_FAMILY(HERO_MODE_SET_FORWARD, engine::FixedVec3)
EVENT_FAMILY(HERO_MODE_SET_ANIMATION_SPEED, std::string, float)
EVENT_FAMILY(HERO_MODE_PLAY_ANIMATION, std::string)
EVENT_FAMILY(HERO_MODE_STOP_ANIMATION, std::string)
EVENT_FAMILY(HERO_MODE_PLAY_SOUND, int32_t)  // BasicHero::Sound
EVENT_FAMILY(PET_PLAYER_ANIMATION, int32_t, int32_t)

// Enemies and summons that are seen.
EVENT(INSTANTIATE_GVE_ENEMY, CreateEnemyPrefab)
inline constexpr tolvi::Event<CreateEnemyPrefab> INSTANTIATE_BSYZ_ENEMY{"_INSTANTIATE_BSYZ_ENEMY"};
inline constexpr tolvi::Event<CreateEnemyPrefab> INSTANTIATE_KAIPAO_ENEMY{"_INSTANTIATE_KAIPAO_ENEMY"};
inline constexpr tolvi::Event<CreateSummonSoilderPrefab> INSTANTIATE_SUMMON_SOLDIER{
    "_INSTANTIATE_SUMMON_SOLDIER"};
EVENT(REMOVE_GRAPH_ID, int32_t)
// Unit, SoliderData::Animation, speed.
inline constexpr tolvi::Event<int32_t, int32_t, float> ECS_SOLDIER_PLAY_ANIMATION{"ECS_PLAY_ANIMATION"};
EVENT(ECS_SUMMON_SOLDIER_PLAY_ANIMATION, int32_t, int32_t, float)
EVENT(EFFECT_SINGLE_ADD_SPEED, int32_t)     // an enemy, in each frame in which it is faster than usual
EVENT(EFFECT_SINGLE_HERO_SILENCE, int32_t)  // hero
EVENT(REMOVE_ENEMY_HP, int32_t)
EVENT(REMOVE_SUMMON_HP, int32_t)
EVENT_FAMILY(DELETE_SOUL_PET)  // it has arrived
EVENT_FAMILY(DELETE_SOUL_PET_NOW)
EVENT_FAMILY(DIE_ACTION_DELETE_SOUL_PET)
EVENT(PVP_SOLDIER_ATTACK_CRYSTAL, int32_t, engine::FixedVec3)  // session id of its owner, place
// By the type of the enemy: enemy, health, whole shield, shield, whether it is blue, damage.
EVENT_FAMILY(UPDATE_ENEMY_ATTACK_BY_ENEMY_TYPE, int32_t, engine::BigInt, engine::BigInt, engine::BigInt, bool,
             engine::BigInt)

}  // namespace EVENT_DEFINE

}  // namespace game
