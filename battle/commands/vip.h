#pragma once

#include <cstdint>
#include <vector>

#include "battle/players/refusal.h"

namespace game {

// What players have paid for. The server sends these commands when it was bought while the battle runs.
namespace InGameShopManager {

Refusal VipPrivilege(int32_t session_id, const std::vector<int32_t>& vip_types);  // cards
Refusal BoughtVip(int32_t session_id, const std::vector<int32_t>& vips);
Refusal BuyFirstCharge(int32_t session_id, const std::vector<int32_t>& first_charges);  // heroes
// Onto the bench, from those that wait for the player.
Refusal ReceiveVipHero(int32_t session_id, int32_t hero_index);

}  // namespace InGameShopManager

}  // namespace game
