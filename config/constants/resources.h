#pragma once

#include <cstdint>

namespace game {

// Places in a player's resources. The tables name more of them.
namespace Resource {
inline constexpr int32_t silver = 0;
inline constexpr int32_t jade = 1;
inline constexpr int32_t experience = 19;  // of the player himself
inline constexpr int32_t brick = 21;
inline constexpr int32_t red_ingot = 22;
}  // namespace Resource

}  // namespace game
