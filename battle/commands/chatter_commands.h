#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(pet_emoji, int32_t emoji_id, int32_t item_id)  // that is used up; -1: none
COMMAND(quick_chat, int32_t msg_id)                    // or an item that the player wishes for

}  // namespace game::command
