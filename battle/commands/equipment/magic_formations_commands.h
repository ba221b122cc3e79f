#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(auto_synthesis_anima, std::vector<int32_t> sm_ids)
COMMAND(put_anima_into_magic_formation, int32_t sm_id, int32_t magic_formation_id, int32_t place)
COMMAND(put_magic_formation_into_hero, int32_t hero_smid, int32_t magic_formation_id)

}  // namespace game::command
