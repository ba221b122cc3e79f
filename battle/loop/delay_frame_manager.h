#pragma once

#include <cstdint>

#include "base/singleton.h"
#include "battle/loop/frame_lists.h"
#include "battle/loop/state_digest.h"

namespace game {

// Calls that a battle makes in a later frame, early in its tick. Keep ids and copies in them, and look up
// again what they mean: a unit may be gone by then.
class DelayFrameManager : public tolvi::WorldSingleton<DelayFrameManager> {
  public:
    void Init() { is_init_ = true; }
    // Calls for one frame are made in the order in which they were added. "Now" means the next frame, and a
    // frame that is over never comes again. Ignored outside a battle.
    void AddAction(int32_t start_index, engine::PoolCall action);
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

  private:
    bool is_init_ = false;
    FrameLists<engine::PoolCall> actions_;
};

}  // namespace game
