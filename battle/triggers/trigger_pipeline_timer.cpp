#include "battle/triggers/trigger_pipeline_timer.h"

#include <algorithm>
#include <cstddef>
#include <vector>

#include "battle/loop/time_utils.h"
#include "battle/triggers/trigger_game_manager.h"

namespace game {

void TriggerPipelineTimer::AddTimer(int32_t pipeline_id, int32_t end_time) {
    const auto slot = static_cast<size_t>(std::max(end_time, 0) % SQUE);
    dead_line_debuffs_[slot].insert({end_time, dead_line_id_++, pipeline_id});
}

void TriggerPipelineTimer::FrameUpdate() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    std::set<DeadLineVO>& slot = dead_line_debuffs_[static_cast<size_t>(now % SQUE)];
    const auto first_left = slot.lower_bound({now + 1, 0, 0});
    const std::vector<DeadLineVO> due(slot.begin(), first_left);
    slot.erase(slot.begin(), first_left);
    for (const DeadLineVO& over : due) TriggerGameManager::Instance().RemoveEdge(over.pipeline_smid);
}

void TriggerPipelineTimer::Clear() {
    for (std::set<DeadLineVO>& slot : dead_line_debuffs_) slot.clear();
    dead_line_id_ = 0;
}

void TriggerPipelineTimer::AddTo(StateDigest& digest) const {
    for (const std::set<DeadLineVO>& slot : dead_line_debuffs_) {
        for (const DeadLineVO& over : slot) digest.AddAll(over.end_time, over.id, over.pipeline_smid);
    }
}

}  // namespace game
