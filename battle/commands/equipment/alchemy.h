#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/players/player_items.h"
#include "battle/players/refusal.h"
#include "engine/math/fixed_vector.h"

namespace game {

// Equipment of alchemy. Heroes wear it beside the other. Each item has a value, and some become the one that
// is worth as much as all of them.
namespace InGameShopManager {

Equipment CreatAlchemyEquipmentVO(int32_t equipment_config_id);  // null for an unknown one
Equipment CreatAlchemyEquipmentVOByQuality(int32_t quality);     // by chance
// What a boss leaves for the player on whose side it walked.
void AlchemyEquipBossDropEquip(int32_t enemy_owner_session_id, const std::string& enemy_config_id,
                               engine::FixedVec3 pos);

Refusal LoadAlchemyEquipment(int32_t session_id, int32_t hero_smid, int32_t smid, int32_t replace_smid);
Refusal UnLoadAlchemyEquipment(int32_t session_id, int32_t hero_smid, int32_t smid);
Refusal SynthesisAlchemyEquipment(int32_t session_id, const std::vector<int32_t>& alchemy_equipments);
// Any item of alchemy and one for a single hero become the one of alchemy for that hero.
Refusal SynthesisAlchemyExclusiveEquipment(int32_t session_id, int32_t alchemy_equipment_smid,
                                           int32_t equipment_smid);

}  // namespace InGameShopManager

}  // namespace game
