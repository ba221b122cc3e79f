#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/battle.h"

namespace game {

// Fights a battle along for the server, which so knows what no client may claim. A room may fight several at
// once: its parts, which have the same frames.
class Referee {
  public:
    virtual ~Referee() = default;

    // What players do, before it comes into the next frame of all parts. `part` is the sender's. False: no
    // client may say so.
    virtual bool Allows(int32_t part, const D2D_CommondVO& command) const = 0;
    // Whether it can take another frame by now. It mustn't fall behind for long: nobody plays on without it.
    virtual bool IsReady() = 0;
    // The next frame of each part, which gets what it has to say itself, and goes to the players then.
    virtual void Judge(std::vector<D2D_SyncFrameAction>& frames) = 0;
};

}  // namespace game
