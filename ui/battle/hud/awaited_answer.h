#pragma once

#include <cstdint>

#include "battle/loop/time_utils.h"
#include "net/udp_net_manager.h"

namespace game {

// The time between a command and what the battle makes of it, in which a second press would count again. What
// the server has dropped never comes back, so it ends by itself, once the server has had the time to answer.
class AwaitedAnswer {
  public:
    void Begin() {
        frame_ = TimeUtils::GetCurrentTimeIndex();
        since_ = UDPNetManager::Instance().Moment();
    }
    void End() { frame_ = never; }
    int32_t BegunIn() const { return frame_; }
    bool IsDue() const {
        constexpr int32_t least = 10;  // frames: a battle that stands still answers nothing
        const int32_t passed = TimeUtils::GetCurrentTimeIndex() - frame_;
        if (frame_ == never || passed < 0) return false;  // below 0 it's another battle
        return passed < least || !UDPNetManager::Instance().HasHadTime(since_);
    }

  private:
    static constexpr int32_t never = -1;
    int32_t frame_ = never;
    int64_t since_ = 0;  // a moment of the connection
};

}  // namespace game
