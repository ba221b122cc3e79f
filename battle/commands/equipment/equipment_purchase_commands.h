#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(buy_box, int32_t level)
COMMAND(buy_equipment, int32_t smid)
COMMAND(receive_hykes_equip, int32_t smid)

}  // namespace game::command
