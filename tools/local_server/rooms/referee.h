#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/battle.h"
#include "net/messages/payload.h"

namespace game {

// Fights a battle along for the server, which so knows what no client may claim. A room may fight several at
// once: its parts, which have the same frames.
class Referee {
  public:
    virtual ~Referee() = default;

    // Whether a client of this part may say so.
    virtual bool Allows(int32_t part, const D2D_CommondVO& command) const = 0;
    // Whether it can take another frame by now: nobody plays on without it.
    virtual bool IsReady() = 0;
    // The next frame of each part. What it has to say itself comes in.
    virtual void Judge(std::vector<D2D_SyncFrameAction>& frames) = 0;
    // These have lost their connection and may come back: meanwhile it answers for them.
    virtual void StandInFor(std::vector<int32_t> players) = 0;
    // Nobody plays any more. It fights what it has heard to the end.
    virtual void End() = 0;

    // This part is over.
    virtual bool HasEnded(int32_t part) const = 0;
    // How it has ended for a player who was there until this frame: who leaves before the end has lost. None:
    // the server's fight is still on its way there.
    virtual Payload ResultOf(int32_t part, int32_t last_frame) const = 0;
};

}  // namespace game
