#pragma once

#include <cstdint>
#include <optional>

#include "battle/players/refusal.h"
#include "engine/math/fixed.h"

namespace game {

class PlayerInGameVO;

// What players do with their souls: buffs for the whole battle, and new offers.
namespace InGameShopManager {

// Of another level of this buff, in the currency of its row.
int32_t SoulBuffPrice(const PlayerInGameVO& player, int32_t buff);
Refusal AddSoulBuff(int32_t session_id, int32_t soul_buff_shop_index);
Refusal RemoveSoulBuff(int32_t session_id, int32_t soul_buff_id);
int32_t NewSoulBuffsPrice(const PlayerInGameVO& player);  // souls
Refusal RefreshSoulShopBySpendSoul(int32_t session_id);
// Of the next level, in the currency of its row; none at the highest.
std::optional<int32_t> SoulLevelPrice(const PlayerInGameVO& player);
Refusal SoulShopLevelUP(int32_t session_id);
// Of new offers for all players: gold in cairns, else souls.
engine::Fixed NewStorePrice(const PlayerInGameVO& player);
Refusal RefreshBlackStoreBySoul(int32_t session_id);
Refusal PveRefreshBlackStore(int32_t session_id);
// Other soul buffs to buy.
void RefreshSoulShop(PlayerInGameVO& player);

}  // namespace InGameShopManager

}  // namespace game
