#pragma once

#include <cstdint>

namespace game {

// Opens the handbook with this hero, from anywhere in the hall.
void LookAtHero(int32_t skin);

}  // namespace game
