#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

// For a skill that is aimed, the last two are x and z in hundredths; for one that is given to something, a
// place on the bench or an item, and -1.
COMMAND(player_use_skill, int32_t current_wave, int32_t arg1, int32_t arg2)
// One that is lent to the player. No battle understands it yet.
COMMAND(gve_use_player_skill, int32_t skill_id, int32_t x, int32_t z)

}  // namespace game::command
