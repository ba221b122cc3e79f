#pragma once

#include "base/event.h"

namespace game::EVENT_DEFINE {

// The player was put out of a room because he has done nothing there.
EVENT(ROOMPLAYER_QUIT_MAIN)
// He is in no room any more.
EVENT(ROOM_LEFT)

}  // namespace game::EVENT_DEFINE
