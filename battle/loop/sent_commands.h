#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "net/messages/battle_records.h"

namespace game {

// The commands of the own player that no frame has brought back yet. A connection that breaks may have lost
// them.
class SentCommands {
  public:
    void Add(const D2D_CommondVO& command);
    // What a frame says that this player has done.
    void TakeFrame(int32_t player, const std::vector<D2D_PlayerActionsVO>& actions);
    // Once for each frame that came in time. What hasn't come back after many of them has been dropped by
    // the server.
    void Age();
    // Another connection has taken the place of the one over which all of them were sent.
    void Doubt();
    // Those of which that has been said, and that no frame has brought back since. They count as sent anew.
    std::vector<D2D_CommondVO> TakeLost();
    void Clear() { commands_.clear(); }

  private:
    struct Sent {
        D2D_CommondVO command;
        int32_t age = 0;  // in frames
        bool is_doubted = false;
    };
    std::deque<Sent> commands_;
};

}  // namespace game
