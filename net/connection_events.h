#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"

// What the connection to the game server tells. Handlers run on other threads, so they only note it or send
// something.
namespace game::EVENT_DEFINE {

// The server answers, on a new connection: its address and port.
EVENT(SOCKET_SATBLE_CONNNETED, std::string, int32_t)
// It did not, so here is another attempt: which one, of how many.
EVENT(SOCKET_EVENT_NET_WORK_RECONNECT, int32_t, int32_t)
// None of them has worked, and there will be no more: why.
EVENT(SOCKET_EVENT_NET_WORK_ERROR, std::string)
// The chat is back after a lost connection.
EVENT(SOCKET_EVENT_RECONNECT_SUCCEED)

}  // namespace game::EVENT_DEFINE
