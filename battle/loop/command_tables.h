#pragma once

#include "battle/loop/command_table.h"

// What players can do in each mode.
namespace game::command_tables {

extern const CommandTable tower;
extern const CommandTable stone;

}  // namespace game::command_tables
