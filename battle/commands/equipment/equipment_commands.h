#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(equipment_load, int32_t hero_smid, int32_t smid, int32_t replaced_smid)  // -1: none
COMMAND(equipment_load_by_equip_config_id, int32_t hero_smid, int32_t equip_config_id, int32_t replaced_smid)
COMMAND(unload_equipment, int32_t hero_smid, int32_t smid)
COMMAND(all_hero_unload_equipment)
COMMAND(update_hero_equip_max, int32_t hero_smid, int32_t count)

}  // namespace game::command
