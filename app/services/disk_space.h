#pragma once

#include <cstdint>

namespace game {

// Whether the device can take so many more bytes, and still what the player wins meanwhile.
bool HasRoomFor(int64_t bytes);

}  // namespace game
