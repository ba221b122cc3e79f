#pragma once

#include "base/event.h"

namespace game::EVENT_DEFINE {

EVENT(RECEIVE_NEW_ITEM)

}  // namespace game::EVENT_DEFINE
