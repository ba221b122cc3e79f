#pragma once

#include <cstdint>

#include "battle/players/player_items.h"
#include "battle/players/refusal.h"

namespace game {

// Items, and the heroes who wear them.
namespace InGameShopManager {

// Null for an unknown one. It takes its id from the battle, unless somebody else numbers it.
Equipment CreatEqipment(int32_t equipment_config_id, int32_t (*new_id)() = nullptr);
Refusal LoadEquipment(int32_t session_id, int32_t hero_smid, int32_t smid, int32_t replace_smid);
Refusal LoadEquipmentByEquipConfigID(int32_t session_id, int32_t hero_smid, int32_t equip_config_id,
                                     int32_t replace_smid);
Refusal UnLoadEquipment(int32_t session_id, int32_t hero_smid, int32_t smid);
Refusal AllHeroUnLoadEquipment(int32_t session_id);
Refusal UpdateHeroEquipMax(int32_t session_id, int32_t hero_smid, int32_t count);

}  // namespace InGameShopManager

}  // namespace game
