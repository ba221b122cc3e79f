#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(hand_use_skill, int32_t hero_smid, int32_t x, int32_t y, int32_t z)  // hundredths
COMMAND(hand_use_skill_to_hero, int32_t hero_smid, int32_t ditai_index)
COMMAND(set_use_skill_type, int32_t hero_smid, int32_t use_skill_type)  // 1: by itself, 0: by hand

}  // namespace game::command
