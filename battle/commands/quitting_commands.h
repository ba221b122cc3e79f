#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(quit_game)

}  // namespace game::command
