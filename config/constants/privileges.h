#pragma once

#include <cstdint>

namespace game {

// What noble players get more of: kinds of MoneyRewardVO::privileges.
namespace ForNobles {
inline constexpr int32_t star_map_pages = 11;
inline constexpr int32_t founding_guilds = 12;
inline constexpr int32_t energy = 13;
inline constexpr int32_t energy_purchases = 14;
inline constexpr int32_t stamina = 15;
inline constexpr int32_t stamina_purchases = 16;
inline constexpr int32_t skipped_battles = 17;
}  // namespace ForNobles

// The same for gods: kinds of HeroPrivilegesVO::privileges.
namespace ForGods {
inline constexpr int32_t gold_a_week = 3;  // %
inline constexpr int32_t double_week = 5;  // the first victory of a week counts twice
inline constexpr int32_t reward_multiple = 8;
inline constexpr int32_t badges = 14;  // on show
}  // namespace ForGods

}  // namespace game
