#pragma once

#include <cstdint>

#include "battle/players/refusal.h"

namespace game {

class PlayerInGameVO;

// What players pay for to earn more: enemies that are worth something, and a tower that makes kills pay.
namespace InGameShopManager {

// The frame in which the player may call the next one of this type.
int32_t NextChallenge(const PlayerInGameVO& player, int32_t type);
Refusal Chanllenge(int32_t session_id, int32_t type);
inline constexpr auto& EndlessChanllenge = Chanllenge;
Refusal PvpNormalChanllenge(int32_t session_id, int32_t type, int32_t wave_enemy_index);
Refusal BuyGoldTower(int32_t session_id, int32_t gold_tower_level);

}  // namespace InGameShopManager

}  // namespace game
