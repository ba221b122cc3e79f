#include "battle/loop/delay_frame_manager.h"

#include <utility>

#include "battle/loop/time_utils.h"
#include "engine/core/guard.h"

namespace game {

void DelayFrameManager::AddAction(int32_t start_index, engine::PoolCall action) {
    if (!is_init_) return;
    if (start_index == TimeUtils::GetCurrentTimeIndex()) ++start_index;
    actions_.Add(start_index, std::move(action));
}

void DelayFrameManager::FrameUpdate() {
    actions_.Take(TimeUtils::GetCurrentTimeIndex(),
                  [](const engine::PoolCall& action) { engine::Guard("delayed action", action); });
}

void DelayFrameManager::Clear() {
    is_init_ = false;
    actions_.Clear();
}

void DelayFrameManager::AddTo(StateDigest& digest) const {
    for (const auto& [frame, actions] : actions_) digest.AddAll(frame, actions.size());
}

}  // namespace game

INSTANCE(game::DelayFrameManager)
