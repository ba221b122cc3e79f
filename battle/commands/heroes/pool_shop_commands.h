/*
 * Declares the population command that pool_shop.cpp ties to PvpLevelUpPopulation.
 */
#pragma once

#include "battle/commands/declare_command.h"

namespace game::command {

COMMAND(pvp_population_level_up)

}  // namespace game::command
