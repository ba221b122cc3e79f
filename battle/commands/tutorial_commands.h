/*
 * Declares the commands that tutorials and guides send. The handlers take the sender's session id
 * first; the one carried by tutorial_set_shop names whose shop is filled.
 */
#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(tutorial_gve_challenge, int32_t type)
COMMAND(tutorial_set_gold, int32_t count)
COMMAND(tutorial_set_soul, int32_t count)
COMMAND(tutorial_set_population, int32_t level)
COMMAND(tutorial_set_shop, int32_t session_id, std::vector<int32_t> skin_ids)
COMMAND(guide_make_hero, int32_t skin_id, int32_t star, std::vector<int32_t> pads)  // the first free one
COMMAND(guide_make_task_hero, int32_t skin_id)
COMMAND(guide_receive_task_hero, int32_t hero_index)

}  // namespace game::command
