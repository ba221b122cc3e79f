#pragma once

#include <cstdint>

#include "base/event.h"

namespace game::EVENT_DEFINE {

EVENT(RECEIVE_NEW_ITEM)
EVENT(OPEN_MAPSKIN_VIDEO, int32_t)  // the skin that was touched among rewards
EVENT(RESOURCES_TIPUI_CLOSE)        // the player has seen all rewards

}  // namespace game::EVENT_DEFINE
