#pragma once

#include <cstdint>

#include "battle/loop/time_utils.h"
#include "config/constants/battle_define.h"

namespace game {

// The time between a command and what the battle makes of it, in which a second press would count again. What
// the server has dropped never comes back, so it ends by itself. Frames count, not seconds: while the battle
// stands still over a bad line, it answers nothing.
class AwaitedAnswer {
  public:
    void Begin() { since_ = TimeUtils::GetCurrentTimeIndex(); }
    void End() { since_ = never; }
    bool IsDue() const {
        constexpr int32_t longest = 3 * BATTLE_DEFINE::FRAME_RATE;
        const int32_t passed = TimeUtils::GetCurrentTimeIndex() - since_;
        return since_ != never && passed >= 0 && passed < longest;  // below 0 it's another battle
    }

  private:
    static constexpr int32_t never = -1;
    int32_t since_ = never;
};

}  // namespace game
