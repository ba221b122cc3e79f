#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(sell_equipment, int32_t smid)
COMMAND(batch_sell_equipment, std::vector<int32_t> smids)
COMMAND(auto_synthesis_equipment, std::vector<int32_t> smids)
COMMAND(auto_synthesis_same_equipment, std::vector<int32_t> smids)
// Pairs: an item, and the hero who wears it or -1.
COMMAND(equipment_smelt, int32_t formula_id, std::vector<int32_t> smids_and_heroes)
COMMAND(auto_equipment_smelt, int32_t equip_config_id, int32_t formula_id, int32_t hero_smid)
COMMAND(equip_recast_select, int32_t smid, int32_t chosen_smid)

}  // namespace game::command
