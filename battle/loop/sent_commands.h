#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "net/messages/battle_records.h"

namespace game {

// That the own room of a raid has won or lost. If a broken connection has lost it, it may cost all of them
// the raid.
class SentCommands {
  public:
    // All other commands are for that moment, or would count twice.
    void Add(const D2D_CommondVO& command);
    // Once for each frame that came in time. After many of them the connection was fine.
    void Age();
    // What another connection has to say once more. It counts as sent anew.
    std::vector<D2D_CommondVO> TakeLost();
    void Clear() { commands_.clear(); }

  private:
    struct Sent {
        D2D_CommondVO command;
        int32_t age = 0;  // in frames
    };
    std::deque<Sent> commands_;
};

}  // namespace game
