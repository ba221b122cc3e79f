#pragma once

#include <cstdint>

#include "engine/math/vector.h"

namespace game {

// Of all that a guild of the war's map owns there. White for those that have no zone.
engine::Color GetGuildZoneColor(int32_t guild_id);

}  // namespace game
