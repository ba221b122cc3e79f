#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(challenge, int32_t type)
// Where two sides fight, the enemies are those of a wave.
COMMAND(pvp_normal_challenge, int32_t type, int32_t wave)
COMMAND(angle_and_demon_normal_challenge, int32_t type, int32_t wave)
COMMAND(buy_gold_tower, int32_t gold_tower_level)

}  // namespace game::command
