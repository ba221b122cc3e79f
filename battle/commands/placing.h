#pragma once

#include <cstdint>

#include "battle/commands/actor.h"
#include "config/records/heroes.h"

namespace game {

// The hero, when the player may place it there now: the pad is free and there is room for it. Else null.
const HeroDataVO* FindPlaceable(const Actor& actor, int32_t skin_id, int32_t ditai_index);
// Tells the screens of a new hero.
void ShowPlaced(const Actor& actor, int32_t hero_smid, const HeroDataVO& config, int32_t ditai_index);
// Its passive skill and its triggers follow.
void StarsChanged(const Actor& actor, BasicHero& hero);

}  // namespace game
