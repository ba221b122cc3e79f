#pragma once

#include <cstdint>

#include "base/event.h"
#include "engine/math/vector.h"

namespace game::EVENT_DEFINE {

// Raised in each frame for a team that travels: its owner's session_id, its index and the place on the map.
EVENT(GUILD_WAR_PATH_UPDATA, int32_t, int32_t, engine::Vec3)

}  // namespace game::EVENT_DEFINE
