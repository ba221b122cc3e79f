#pragma once

#include <cstdint>

#include "base/event.h"
#include "battle/statistics/statis_records.h"

namespace game::EVENT_DEFINE {

EVENT(BUTTON_CONTINUE_PLAY_ANIMATION_OVER)
EVENT(GVE_FINALDAMAGERANK_CLOSE)
EVENT(SETTLEMENT_OPEN_HERO, int32_t)  // of this player
EVENT(OPEN_SETTMENT_EQUIPMENT_ITEM, EquipmentStaisVO)
EVENT(SETTLEMENT_WAVE_SELECT_ITEM)        // the heroes of another wave are shown
EVENT(SETTLEMENT_REPORT_FINISH, int32_t)  // this player was reported

}  // namespace game::EVENT_DEFINE
