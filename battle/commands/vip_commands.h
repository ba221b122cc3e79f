#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(receive_vip_hero, int32_t hero_index)
// Only the server gives these.
COMMAND(buy_vip, std::vector<int32_t> card_ids)
COMMAND(bought_vip, std::vector<int32_t> card_ids)  // before this battle
COMMAND(buy_first_charge, std::vector<int32_t> skin_ids)

}  // namespace game::command
