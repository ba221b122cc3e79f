#pragma once

#include <cstdint>

namespace game {

class BasicHero;

// It stands still for so many frames, in ice.
void FreezeHero(const BasicHero& hero, int32_t frames);

}  // namespace game
