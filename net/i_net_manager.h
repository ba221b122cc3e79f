#pragma once

#include <cstdint>

#include "engine/core/callback.h"
#include "net/messages/envelopes.h"

namespace game {

// The way to whoever runs a battle: the game server, or the one on this machine.
class INetManager {
  public:
    using Handler = engine::Callback<void(const S2C_MessageVO&)>;

    virtual ~INetManager() = default;

    // Puts the record into an envelope of its own and sends it. From any thread.
    virtual void Send(int32_t type, Payload data) = 0;
    // Handlers run on the main thread.
    virtual void RegCallBack(int32_t type, const Handler& handler) = 0;
    virtual void UnRegCallBack(int32_t type, const Handler& handler) = 0;
};

}  // namespace game
