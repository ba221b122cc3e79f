/*
 * Declares the commands of the shop, which row tables such as pool_shop_rows tie to handlers for a
 * mode.
 */
#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

// Its arguments are those of RefreshHeroShop after session_id, in the same order.
COMMAND(refresh_hero_shop, bool is_auto, bool is_free)
COMMAND_FORM(jskp_refresh_hero_shop, refresh_hero_shop)
COMMAND(buy_hero_shop, int32_t skin_id)
COMMAND(buy_special_hero_shop, int32_t skin_id)
COMMAND(sell_hero_from_backpack, int32_t backpack_index)
COMMAND(update_need_hero, int32_t skin_id)
COMMAND(update_filter_full_star, bool is_filter)
COMMAND(hero_replace_select, int32_t backpack_index, int32_t skin_id)
COMMAND(population_level_up)

}  // namespace game::command
