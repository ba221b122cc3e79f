#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <thread>

namespace engine {

// Plays what the shared mixer mixes, as long as it lives. The program makes one; without a sound device it
// says so in the log, and all is silent.
class AudioDevice {
  public:
    AudioDevice();
    // In place of a device: all that would be heard goes into this WAV file.
    explicit AudioDevice(const std::string& file);
    ~AudioDevice();
    AudioDevice(const AudioDevice&) = delete;

    bool Works() const { return device_ != 0 || writer_.joinable(); }

  private:
    uint32_t device_ = 0;
    std::atomic<bool> ends_ = false;
    std::thread writer_;
};

}  // namespace engine
