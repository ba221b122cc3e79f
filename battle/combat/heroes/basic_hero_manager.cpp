#include "battle/combat/heroes/basic_hero_manager.h"

INSTANCE(game::BasicHeroManager)
