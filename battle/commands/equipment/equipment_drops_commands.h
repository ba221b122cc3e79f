#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(pvp_choose_drop_equipment, int32_t place)

}  // namespace game::command
