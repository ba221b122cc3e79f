#include "ui/battle/perks/last_moment.h"

#include <algorithm>

#include "battle/loop/time_utils.h"
#include "config/constants/battle_define.h"
#include "net/udp_net_manager.h"

namespace game {

// The server is ahead of what is seen here, and a packet that gets lost comes one round trip later.
bool IsLastMoment(int32_t end) {
    constexpr int32_t usual = 1000, longest = 3000;  // ms
    const int32_t moment = std::min(usual + 2 * UDPNetManager::Instance().net_lag_time(), longest);
    const int32_t left = end - TimeUtils::GetCurrentTimeIndex();
    return left > 0 && left <= moment * BATTLE_DEFINE::FRAME_RATE / 1000;
}

}  // namespace game
