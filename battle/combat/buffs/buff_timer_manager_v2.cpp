#include "battle/combat/buffs/buff_timer_manager_v2.h"

#include "battle/loop/time_utils.h"

namespace game {

void BuffTimerManagerV2::FrameUpdate() {
    dead_line_debuffs_.Take(TimeUtils::GetCurrentTimeIndex(), [](const DeadLineVO& over) {
        BuffManagerV2::Instance().RemoveBuffByEdgeID(over.edge_id, over.buff_id);
    });
}

void BuffTimerManagerV2::AddTo(StateDigest& digest) const {
    for (const auto& [frame, buffs] : dead_line_debuffs_) {
        digest.Add(frame);
        for (const DeadLineVO& buff : buffs) digest.AddAll(buff.edge_id.high, buff.edge_id.low, buff.buff_id);
    }
}

}  // namespace game
