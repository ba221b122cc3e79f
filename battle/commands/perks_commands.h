#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(hykes_select, int32_t hykes_id)
COMMAND(final_reward_select, int32_t place)
COMMAND(god_bless_select, int32_t hykes_id)
COMMAND(card_pool_select, int32_t card_pool_id)

}  // namespace game::command
