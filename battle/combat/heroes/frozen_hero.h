#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/math/fixed_vector.h"

namespace game {

class BasicHero;

// The hero stands still for so many frames, in ice.
void FreezeHero(const BasicHero& hero, int32_t frames);

// A block of ice: it appears, "chuxian", lasts, "chixu", and melts, "xiaoshi".
std::string IceEffect(std::string_view part);
void ShowIce(std::string_view part, engine::FixedVec3 pos, engine::Fixed seconds);
void ShowLastingIce(engine::FixedVec3 pos, int32_t frames);

}  // namespace game
