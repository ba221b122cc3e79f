#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"

// What the connection to the game server tells.
namespace game::EVENT_DEFINE {

EVENT(SOCKET_SATBLE_CONNNETED, std::string, int32_t)      // address, port; on the network's thread
EVENT(SOCKET_EVENT_NET_WORK_RECONNECT, int32_t, int32_t)  // which attempt, of how many
EVENT(SOCKET_EVENT_NET_WORK_ERROR, std::string)

}  // namespace game::EVENT_DEFINE
