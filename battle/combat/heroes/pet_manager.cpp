/*
 * Provides the PetManager singleton's instance through the INSTANCE macro.
 */
#include "battle/combat/heroes/pet_manager.h"

INSTANCE(game::PetManager)
