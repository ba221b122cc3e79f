/*
 * Declares shop commands; buying and uninstalling a soul buff each carry one number.
 */
#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(refresh_equipment_shop)
COMMAND(soul_shop_level_up)
COMMAND(refresh_soul_shop)
COMMAND(buy_soul_buff, int32_t place)
COMMAND(uninstall_soul_buff, int32_t soul_buff_id)

}  // namespace game::command
