#pragma once

#include <cstdint>

#include "net/messages/payload.h"

namespace game {

class INetManager;

// The game server, as the stores see it. Main thread only.
class Server {
  public:
    // Sends a request; C2S_EmptyVO goes with those that say nothing but their id.
    static void Send(int32_t type, Payload data);
    // Its clock, in ms since 1970.
    static int64_t Now();

    // Null stands for the game connection and its clock.
    static void ReplaceForTest(INetManager* net, int64_t (*clock)());
};

}  // namespace game
