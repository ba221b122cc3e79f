#pragma once

#include <cstdint>

namespace game {

// The first victory over a level of the story brings so many times the heroes' experience that its row names.
inline constexpr int32_t first_story_victory = 3;

}  // namespace game
