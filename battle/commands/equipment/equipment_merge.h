#pragma once

#include <cstdint>
#include <vector>

#include "battle/players/refusal.h"

namespace game {

// Equipment that players sell, merge, smelt and recast. Items are named by their ids, wherever they are: in
// the backpack or on a hero.
namespace InGameShopManager {

Refusal SellStoreEquipment(int32_t session_id, int32_t smid);
Refusal PatchSellStoreEquipment(int32_t session_id, const std::vector<int32_t>& sell_ids);

// Three items become one, as often as there are three alike: the same, or of one level.
Refusal AutoSynthesisSameEquipment(int32_t session_id, const std::vector<int32_t>& sell_ids);
Refusal AutoSynthesisAllEquipment(int32_t session_id, const std::vector<int32_t>& sell_ids);

// One item of each kind that the formula takes become one of its own kind. `equips` are pairs: an item, and
// the hero who wears it.
Refusal EquipSmelt(int32_t session_id, int32_t formula_id, const std::vector<int32_t>& equips);
// The player names one of the items, and its hero or -1; the others are found in the backpack.
Refusal AutoEquipSmelt(int32_t session_id, int32_t equipment_config_id, int32_t formula_id,
                       int32_t hero_smid);
// An item that only formulas bring, by chance; -1 when there is none. Levels count from 0.
int32_t CreateBattleSmeltEquipmentConfigId(int32_t item_level);

// Takes one of the items that were offered in place of this one.
Refusal UpdateEquipRecast(int32_t session_id, int32_t equip_smid, int32_t equip_recast_id);

}  // namespace InGameShopManager

}  // namespace game
