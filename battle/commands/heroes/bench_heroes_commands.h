#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(shangzhen_from_backpack, int32_t backpack_index, int32_t ditai_index)
COMMAND(sell_hero_from_battle, int32_t hero_smid)
// `field_index` counts heroes on the field in the order in which they came.
COMMAND(hero_in_battle_field_and_backpack_levelup, int32_t backpack_index, int32_t field_index)
COMMAND(hero_in_battle_field_and_battle_levelup, int32_t kept_smid, int32_t used_smid)
COMMAND(change_hero_position_from_battle, int32_t hero_smid, int32_t ditai_index)

}  // namespace game::command
