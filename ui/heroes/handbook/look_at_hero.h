#pragma once

#include <cstdint>

namespace game {

// From anywhere in the hall to this hero, where he can be raised.
void LookAtHero(int32_t skin);

}  // namespace game
