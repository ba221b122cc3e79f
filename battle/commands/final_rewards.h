#pragma once

#include <cstdint>

#include "battle/players/refusal.h"

namespace game {

namespace InGameShopManager {

// One of the rewards that a duel offers near its end: money, equipment that falls on the player's way, or a
// perk.
Refusal FinalRewardChoose(int32_t session_id, int32_t final_reward_index);
inline constexpr auto& AngleAndDemonFinalRewardChoose = FinalRewardChoose;

}  // namespace InGameShopManager

}  // namespace game
