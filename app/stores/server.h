#pragma once

#include <cstdint>

#include "net/messages/payload.h"

namespace game {

class INetManager;

// The game server, as the stores see it.
class Server {
  public:
    // Sends a request; C2S_EmptyVO goes with those that say nothing but their id.
    static void Send(int32_t type, Payload data);
    // Its clock, in milliseconds.
    static int64_t Now();

    // Whom Send and Now ask: the game connection at start, or what a test puts in its place.
    static void Set(INetManager* net, int64_t (*now)());
};

}  // namespace game
