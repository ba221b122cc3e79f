#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

// Heroes whom the player has brought are named by their skins.
COMMAND_FORM(shangzhen_by_skin, shangzhen_from_backpack, int32_t skin_id, int32_t ditai_index)
// A skin and its pad, and so on: all of them at once.
COMMAND(pve_shangzhen_from_backpack, std::vector<int32_t> skins_and_pads)
// The heroes of the level.
COMMAND_FORM(jskp_shangzhen_from_backpack, pve_shangzhen_from_backpack)
COMMAND(story_put_save_hero_to_battle, int32_t skin_id, int32_t star, int32_t ditai_index,
        std::vector<int32_t> equip_config_ids)
COMMAND(jskp_shangzhen_enemy_from_enemy_backpack, int32_t smid, int32_t door_index)

}  // namespace game::command
