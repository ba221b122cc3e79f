#pragma once

#include <algorithm>
#include <limits>

#include "engine/voice/voice_piece.h"

namespace engine {

// Keeps a voice as far behind the network as it has to be: unnoticeably it makes what is heard longer or
// shorter. That also makes up for clocks that differ. All times in ms.
class VoicePace {
  public:
    void Begin() { *this = {}; }
    // Each frame: how long after its earliest moment it is heard.
    void Note(double delay);
    void Correct(VoicePiece& piece, double target);

  private:
    static constexpr double unknown = std::numeric_limits<double>::infinity();

    // The smallest delay of this half second, and of the one before it: more than that is never needed.
    double recent_ = unknown, before_ = unknown;
    int noted_ = 0;  // frames
    int rest_ = 0;   // frames, until it may be changed again
};

}  // namespace engine
