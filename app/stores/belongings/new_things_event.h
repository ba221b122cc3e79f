#pragma once

#include <vector>

#include "app/stores/belongings/item_any_info.h"
#include "base/event.h"

namespace game::EVENT_DEFINE {

EVENT(NEW_THINGS, std::vector<ItemAnyInfo>)  // that the player has got, and wants to see

}  // namespace game::EVENT_DEFINE
