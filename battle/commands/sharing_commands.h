#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(share_shop_hero, int32_t skin_id)  // -1: none
COMMAND(buy_share_shop_hero, int32_t mate_session_id, int32_t place, int32_t skin_id)
COMMAND(share_backpack_heroid, int32_t backpack_index)
COMMAND(receive_share_backpack_heroid, int32_t smid)
COMMAND(share_equipment, std::vector<int32_t> smids)
COMMAND(recvive_share_equipment, int32_t smid)

}  // namespace game::command
