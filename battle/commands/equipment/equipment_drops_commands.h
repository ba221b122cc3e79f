#pragma once

#include "battle/commands/command_code.h"

namespace game::command {

COMMAND(pvp_choose_drop_equipment, int32_t place)

}  // namespace game::command
