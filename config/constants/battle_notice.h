#pragma once

#include <cstdint>

namespace game {

// Notices over the field, by the numbers that COMMON_ANI_TIPS tells. Their texts are ANIMATION_TIPS_ with the
// number; how they look is a row of CommonAniTipsUI.
namespace BattleNotice {
inline constexpr int32_t first_enemies = 1;
inline constexpr int32_t untold = 3;  // its text is that of the first enemies
inline constexpr int32_t boss = 4;
inline constexpr int32_t gold_challenge = 5;
inline constexpr int32_t equipment_challenge = 6;
inline constexpr int32_t soul_challenge = 7;
inline constexpr int32_t gold_boss = 8;
inline constexpr int32_t less_gold = 9;  // from now on
inline constexpr int32_t more_souls = 12;
// Points that crystals still have in a duel.
inline constexpr int32_t both_have_10 = 13;
inline constexpr int32_t other_has_10_too = 14;
inline constexpr int32_t both_have_5 = 15;
inline constexpr int32_t own_has_5 = 16;
inline constexpr int32_t own_has_10 = 17;
inline constexpr int32_t other_has_5_too = 18;
inline constexpr int32_t other_has_5 = 19;
inline constexpr int32_t other_has_10 = 20;
inline constexpr int32_t pets_charge = 21;
inline constexpr int32_t limited_boss = 22;  // has to fall in time
inline constexpr int32_t player_left = 23;
inline constexpr int32_t enemies_soon = 24;
inline constexpr int32_t limited_raid_boss = 25;
inline constexpr int32_t dragons_guards = 26;
inline constexpr int32_t stone_challenge = 27;
inline constexpr int32_t enemy_with_gold = 28;
inline constexpr int32_t clones_protect_king = 29;
inline constexpr int32_t tasks_begin = 30;
inline constexpr int32_t clones_fallen = 31;
inline constexpr int32_t last = clones_fallen;
}  // namespace BattleNotice

}  // namespace game
