#pragma once

#include "base/event.h"

namespace game::EVENT_DEFINE {

EVENT(RECEIVE_NEW_ITEM)
EVENT(RESOURCES_TIPUI_CLOSE)  // the player has seen all rewards

}  // namespace game::EVENT_DEFINE
