#pragma once

#include <cstdint>

#include "app/stores/belongings/item_any_info.h"
#include "base/event.h"

// Raised on the screens of the battle pass. When the pass itself changes, the stores raise
// UPDATE_BATTLE_PASS_INFO.
namespace game::EVENT_DEFINE {

EVENT(UPDATE_BATTLE_PASS_RECHARGE)            // the player has paid for it
EVENT(BATTLE_PASS_REWARD_SELECT)              // all levels are there
EVENT(BATTLE_PASS_OPEN_BOXTIPS, ItemAnyInfo)  // describes a thing that the player could have
EVENT(BATTLE_PASS_OPEN_SELECT_HERO)
EVENT(BATTLE_PASS_SELECT_HERO, int32_t)  // the place of a hero among those to choose from
EVENT(BATTLE_PASS_SET_MASK, bool)        // something lies over the screen

}  // namespace game::EVENT_DEFINE
