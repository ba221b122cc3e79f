#pragma once

#include "battle/commands/command_code.h"

namespace game::command {

COMMAND(hykes_select, int32_t hykes_id)
COMMAND(final_reward_select, int32_t place)
COMMAND(god_bless_select, int32_t hykes_id)
COMMAND(card_pool_select, int32_t card_pool_id)

}  // namespace game::command
