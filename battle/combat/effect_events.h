#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"
#include "battle/loop/table_row.h"
#include "engine/math/fixed.h"
#include "engine/math/fixed_vector.h"

namespace game {

struct BulletConfigVO;
struct DamageTips;
struct FPlayDPEffectEventVO;
struct FSkillBulletEffectEventVO;
struct FSkillPlayEffectEventVO;
struct PlayEffectStruct;
struct SkillConfigActionVO;
struct TwoInt;

// What is seen and heard of a fight, and changes nothing in it.
namespace EVENT_DEFINE {

// Of skills. Where its hero and its target stood at the start, the frame of the start, hero and target.
EVENT(EVENT_SKILL_PLAY_SKILL_EFFECT, SkillConfigActionVO, TableRow<FSkillPlayEffectEventVO>,
      engine::FixedVec3, engine::FixedVec3, int32_t, TwoInt)
// The frame of the start, the hero.
EVENT(EVENT_SKILL_PLAY_DP_EFFECT, SkillConfigActionVO, TableRow<FPlayDPEffectEventVO>, int32_t, int32_t)
// The target, where hero and target stood at the start, the frame of the start.
EVENT(EVENT_SKILL_PLAY_BULLET_EFFECT, SkillConfigActionVO, TableRow<FSkillBulletEffectEventVO>, int32_t,
      engine::FixedVec3, engine::FixedVec3, int32_t)

// Whether a hero shot it himself, from where, to where, who shot, at whom.
EVENT(EVENT_SHOW_BULLET_EFFECT, bool, engine::FixedVec3, engine::FixedVec3, TableRow<BulletConfigVO>, int32_t,
      int32_t)
EVENT(PLAY_LASER_EFFECT, std::string, engine::FixedVec3, engine::FixedVec3)  // effect, from, to
EVENT(PLAY_EFFECT_TIME, std::string, engine::FixedVec3, engine::Fixed)       // effect, place, seconds
EVENT(BATTLE_SUMMON_PLAYER_EFFECT, std::string, engine::FixedVec3)           // effect, place
EVENT(BATTLE_PLAY_FETTER_EFFECT, int32_t, engine::FixedVec3)                 // colour of the bond, place
EVENT(EFFECT_SOLDIER_ACTION_PLAY, PlayEffectStruct)
EVENT(EFFECT_SOLDIER_SELF, std::string, int32_t, engine::Fixed)  // effect, enemy, seconds
EVENT(EFFECT_CHONGNENG_ADD_HP, PlayEffectStruct)                 // of a boss that charges
// The block of ice, what it looks like, how it ends, where.
EVENT(EFFECT_FREEZE_TARGET_VIRTUAL_ENEMY, int32_t, std::string, std::string, engine::FixedVec3)
EVENT(DAMAGE_TIPS, DamageTips)
EVENT(BATTLE_PLAY_EFFECT, std::string, engine::FixedVec3, int32_t)      // effect, place, on whom: -1 nobody
EVENT(BATTLE_PLAY_JSKP_EFFECT, engine::FixedVec3)                       // place
EVENT(CAMERA_SHAKE, float, float)                                       // seconds, strength
EVENT(BATTLE_CNG_SUMMON_PLAYER_EFFECT, std::string, engine::FixedVec3)  // effect, place
EVENT(BATTLE_PLAY_DITAI_EFFECT, int32_t, std::string, int32_t)          // pad, effect, wave
EVENT(SHOW_HERO_HALO_EFFECT, int32_t, int32_t, engine::FixedVec3)       // hero, skin, place
EVENT(SHOW_PET_CHARGE, int32_t, engine::FixedVec3)                      // session id, place
EVENT(RAID_SHOW_ATTACK_HERO, int32_t, int32_t, bool)  // pad, the frame of the shot, whether it is aimed at
EVENT(RAID_SHOW_CANNON_ENEMY_EFFECT, int32_t)         // enemy
EVENT(HERO_LEVEL_UP_PLAY_EFFECT, engine::FixedVec3)   // place
EVENT(TUTORIAL_SHOW_EFFECT, engine::FixedVec3, std::string, bool)  // place, effect, whether it lasts

// Sounds, by their id or by the prefab of the enemy.
EVENT(EVENT_SOUND_PLAY_SFX, int32_t)
EVENT(EVENT_ATTACK_HIT_SOUND, int32_t)
EVENT(EVENT_ENEMY_BORN_SOUND, std::string)
EVENT(EVENT_ENEMY_DEAD_SOUND, std::string)

}  // namespace EVENT_DEFINE

}  // namespace game
