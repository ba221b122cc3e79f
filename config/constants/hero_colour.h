#pragma once

#include <cstdint>

namespace game {

// How rare a hero is (HeroDataVO::colour). Souls, equipment and accessories have scales of their own.
namespace HeroColour {
inline constexpr int32_t blue = 0;
inline constexpr int32_t purple = 1;
inline constexpr int32_t orange = 2;
inline constexpr int32_t red = 3;
}  // namespace HeroColour

}  // namespace game
