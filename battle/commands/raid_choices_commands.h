#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(raid_make_cannon_ready_enemy)
COMMAND(agree_raid_make_cannon_ready_enemy, bool is_agree)
COMMAND(add_debuff_to_boss)
COMMAND(raid_update_choose_symbol, int32_t place)
COMMAND(raid_set_effective_damage_type, bool is_effective)
COMMAND(raid_set_choose_shield)
COMMAND(raid_start_change_shield)
COMMAND(raid_change_shield, int32_t room_index)
COMMAND(accept_available_task)
COMMAND(refresh_available_task)
COMMAND(raid_l4_p3_vote, int32_t choice)
COMMAND(sync_message, int32_t message_type, int32_t frame, int32_t room_index, std::vector<int32_t> args)

}  // namespace game::command
