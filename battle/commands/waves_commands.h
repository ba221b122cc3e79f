/*
 * Declares two commands about waves, the second with one argument.
 */
#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(make_enemy)
COMMAND(skip_wave, int32_t skip_wave_id)

}  // namespace game::command
