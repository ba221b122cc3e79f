#include "ui/battle/hud/equipment_timer.h"

#include <algorithm>

#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_vo.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/hud/own_player.h"

namespace game {

FIELDS(EquipmentTimer, Hidden(In(hykes_countdown_obj, hykes_countdown_tip)));

void EquipmentTimer::OnStep() {
    constexpr int32_t ahead = 300;  // frames
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    const int32_t ends[] = {me->next_equipment_replacement_time, me->next_equipment_waste_processing_time};
    const int32_t* end =
        std::ranges::find_if(ends, [&](int32_t frame) { return frame > now && frame <= now + ahead; });
    hykes_countdown_obj.SetActive(end != std::end(ends));
    if (end != std::end(ends)) FrameCountdown::On(hykes_countdown_tip)->Until(*end);
}

}  // namespace game
