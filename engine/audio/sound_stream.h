#pragma once

#include <span>

namespace engine {

// Sound that is made while it's heard: one channel at Mixer::rate.
class SoundStream {
  public:
    virtual ~SoundStream() = default;
    // Fills all of them. On the mixing thread, so it never waits.
    virtual void Read(std::span<float> samples) = 0;
};

}  // namespace engine
