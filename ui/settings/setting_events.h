#pragma once

#include "base/event.h"

namespace game::EVENT_DEFINE {

EVENT(QUIT_ACCOUNT)  // the player leaves it, for another one perhaps

}  // namespace game::EVENT_DEFINE
