#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/players/player_items.h"
#include "battle/players/refusal.h"
#include "engine/core/pool.h"
#include "engine/math/fixed_vector.h"

namespace game {

// Equipment that falls to the players. Of an offer they take one item; the others land on the ground and are
// theirs.
namespace InGameShopManager {

Refusal PvpDropEquipment(int32_t session_id, int32_t index);

void DropEquipsByBoss(int32_t session_id, const EquipDropVO& drop, engine::FixedVec3 pos);
int32_t DropEquipsByEquipLevel(int32_t session_id, const std::vector<int32_t>& equip_level_list,
                               engine::FixedVec3 pos);
void DropEquipsByEquipConfigId(int32_t session_id, const std::vector<int32_t>& equip_config_id_list,
                               engine::FixedVec3 pos);
void DropEquipByHykes(int32_t session_id);

int32_t DropEquipInGround(int32_t session_id, int32_t equip_config_id, engine::FixedVec3 pos);
void EquipBossDropEquip(int32_t session_id, const std::string& enemy_config_id, engine::FixedVec3 pos,
                        int32_t count);
void EquipBossDropEquipByItemLevel(int32_t session_id, int32_t item_level, engine::FixedVec3 pos,
                                   int32_t count);
void SmeltBossDropEquip(int32_t session_id, const std::string& enemy_config_id, engine::FixedVec3 pos);

}  // namespace InGameShopManager

// What falls belongs to a player only when it has landed.
void AfterLanding(engine::PoolCall action);
// Which items an enemy leaves: what it means depends on its type. Null for an unknown one.
const int32_t* DropArgsOf(const std::string& enemy_config_id);

}  // namespace game
