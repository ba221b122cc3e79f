#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <set>

#include "battle/loop/state_digest.h"

namespace game {

// Ends the pipelines that live for a limited time.
class TriggerPipelineTimer {
  public:
    void AddTimer(int32_t pipeline_id, int32_t end_time);  // frame
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

  private:
    static constexpr int32_t SQUE = 30;

    struct DeadLineVO {
        int32_t end_time = 0;
        int32_t id = 0;  // in the order of adding
        int32_t pipeline_smid = 0;

        auto operator<=>(const DeadLineVO&) const = default;
    };

    // By end frame modulo 30: each frame looks at one of them. What was over when it was added waits for its
    // turn.
    std::array<std::set<DeadLineVO>, SQUE> dead_line_debuffs_;
    int32_t dead_line_id_ = 0;
};

}  // namespace game
