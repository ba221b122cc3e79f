#pragma once

#include "base/event.h"

namespace game::EVENT_DEFINE {

// Opens the cards that bring more places in the hero shop.
EVENT(OPEN_BATTLE_BUY_VIP)

}  // namespace game::EVENT_DEFINE
