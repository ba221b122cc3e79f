#include "ui/battle/hud/frame_countdown.h"

#include <algorithm>
#include <utility>

#include "battle/loop/time_utils.h"
#include "config/constants/battle_define.h"
#include "engine/core/text.h"
#include "engine/ui/text.h"

namespace game {

void FrameCountdown::Until(int32_t frame, int32_t length) {
    if (!Attached()) return;
    const int32_t left = frame - TimeUtils::GetCurrentTimeIndex();
    Object().SetActive(left > 0);
    if (left <= 0) return;
    if (length > 0) length_ = length;  // may be known later than the end
    if (std::exchange(end_, frame) == frame) return;
    if (length <= 0) length_ = left;
    shown_ = -1;
    OnStep();
}

void FrameCountdown::OnStep() {
    const int32_t left = end_ - TimeUtils::GetCurrentTimeIndex();
    if (left <= 0) return Object().SetActive(false);
    if (share) share->SetValue(static_cast<float>(left) / static_cast<float>(length_));
    const int32_t seconds = left / BATTLE_DEFINE::FRAME_RATE;
    if (std::exchange(shown_, seconds) == seconds) return;
    if (auto* widget = Object().Get<engine::Text>())
        widget->SetValue(text ? text(seconds) : engine::Concat(seconds, 's'));
}

}  // namespace game
