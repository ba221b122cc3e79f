#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(load_alchemy_equipment, int32_t hero_smid, int32_t smid, int32_t replaced_smid)  // -1: none
COMMAND(unload_alchemy_equipment, int32_t hero_smid, int32_t smid)
COMMAND(synthesis_alchemy_equipment, std::vector<int32_t> smids)
COMMAND(synthesis_alchemy_exclusive_equipment, int32_t alchemy_smid, int32_t exclusive_smid)

}  // namespace game::command
