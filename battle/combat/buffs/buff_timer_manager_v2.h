#pragma once

#include <cstdint>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/loop/frame_lists.h"

namespace game {

// Ends the buffs that were given for a while.
class BuffTimerManagerV2 {
  public:
    // In the frame `end_time`, which is still to come. Those of one frame end in the order of adding.
    void AddTimer(const BuffEdgeID& edge_id, int64_t buff_id, int64_t end_time) {
        dead_line_debuffs_.Add(end_time, {edge_id, buff_id});
    }
    // The buffs themselves go with the commands of the next frame.
    void FrameUpdate();
    void Clear() { dead_line_debuffs_.Clear(); }
    void AddTo(StateDigest& digest) const;

  private:
    struct DeadLineVO {
        BuffEdgeID edge_id;
        int64_t buff_id;
    };
    FrameLists<DeadLineVO> dead_line_debuffs_;
};

}  // namespace game
