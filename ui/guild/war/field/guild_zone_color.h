#pragma once

#include <cstdint>

#include "engine/math/vector.h"

namespace game {

// The colour of a guild on the war's map. White for a guild without a zone.
engine::Color GetGuildZoneColor(int32_t guild_id);

}  // namespace game
