/*
 * Provides the single shared instance of the tutorial flags.
 */
#include "battle/tutorials/battle_tutorial_manager.h"

INSTANCE(game::BattleTutorialManager)
