#pragma once

#include "battle/commands/command_code.h"

namespace game::command {

COMMAND(pvp_population_level_up)

}  // namespace game::command
