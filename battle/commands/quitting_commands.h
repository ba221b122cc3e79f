#pragma once

#include "battle/commands/command_code.h"

namespace game::command {

COMMAND(quit_game)

}  // namespace game::command
