#pragma once

#include <cstdint>

#include "battle/players/refusal.h"

namespace game {

// Equipment that players buy, or take from their perks.
namespace InGameShopManager {

Refusal BuyRandomEquipmentBox(int32_t session_id, int32_t level);
Refusal PveBuyRandomEquipmentBox(int32_t session_id, int32_t level);
Refusal BuyBlackStoreEquipment(int32_t session_id, int32_t smid);
Refusal ReceiveHykesEquip(int32_t session_id, int32_t equip_sm_id);

}  // namespace InGameShopManager

}  // namespace game
