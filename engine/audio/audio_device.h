#pragma once

#include <cstdint>

namespace engine {

// Plays what the shared mixer mixes, as long as it lives. The program makes one; without a sound device it
// says so in the log, and all is silent.
class AudioDevice {
  public:
    AudioDevice();
    ~AudioDevice();
    AudioDevice(const AudioDevice&) = delete;

    bool Works() const { return device_ != 0; }

  private:
    uint32_t device_ = 0;
};

}  // namespace engine
