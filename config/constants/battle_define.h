#pragma once

#include <cstdint>

// What all battles have in common.
namespace game::BATTLE_DEFINE {

inline constexpr int32_t FRAME_RATE = 30;       // a second
inline constexpr int32_t MAX_ATTACK_SPEED = 6;  // the fewest frames between two attacks
// In each frame, a soldier on the screen closes FRAME_RATE / MAX_FRAME_DELAY of the gap to where it really
// is.
inline constexpr int32_t MAX_FRAME_DELAY = 200;
inline constexpr int32_t DELAY_INTI_FRAME_RATE = 10;  // frames before a mode plans its first waves
inline constexpr int32_t HERO_MAX_EQUIP_NUM = 6;      // whatever the tables allow
inline constexpr int32_t HERO_MAX_STAR = 4;
inline constexpr int32_t ENEMY_DEBUFF_TIME = 90;  // frames
inline constexpr float ENEMY_SLOW_SPEED = 0.3f;

// The stars that a hero needs for each level of its passive skill; nobody reaches the last.
inline constexpr int32_t passive_skill_need_level[] = {0, 1, 2, 3, 4, 999};

}  // namespace game::BATTLE_DEFINE
