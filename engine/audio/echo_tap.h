#pragma once

#include <span>

namespace engine {

// The latest second of what the mixer has mixed, for whoever has to tell it from what the microphone hears.
class EchoTap {
  public:
    void Write(std::span<const float> both_sides);  // the mixing thread
    // One channel. False: so much hasn't been mixed yet. One other thread.
    bool Read(std::span<float> piece);
};

}  // namespace engine
