/*
 * Declares the training commands with the values they carry. The session id isn't among them: the
 * handlers take it first, followed by these values in the same order, so a change here needs the
 * same change there.
 */
#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(train_add_gold, int32_t count)
COMMAND(train_add_soul, int32_t count)
COMMAND(train_make_enemy, int32_t wave, int32_t game_level)  // -1: all waves
COMMAND(pvp_train_make_enemy, int32_t wave)
COMMAND(train_buy_hero, int32_t skin_id)
COMMAND(train_buy_equipment, int32_t equip_config_id)
COMMAND(train_buy_alchemy_equipment, int32_t equip_config_id)
COMMAND(train_kill_all_enemy)
COMMAND(train_clear_damage_record)
COMMAND(train_sell_all_hero)
COMMAND(train_select_hykes, int32_t hykes_id)
COMMAND(train_clear_hykes)
COMMAND(train_put_save_hero_to_battle, int32_t skin_id, int32_t star, int32_t ditai_index,
        std::vector<int32_t> equip_config_ids)

}  // namespace game::command
