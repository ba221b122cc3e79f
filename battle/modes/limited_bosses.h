#pragma once

#include <cstdint>

#include "engine/math/big_int.h"

namespace game {

// Tells the screens of bosses who come now, and have to fall within so many frames.
void ShowLimitedBosses(const engine::BigInt& health, int32_t count, int32_t frames);

}  // namespace game
