#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <thread>

namespace engine {

// They play what the shared mixer mixes, as long as this lives. The program makes it once; without a sound
// device the log says so, and all is silent.
class Speakers {
  public:
    Speakers();
    // In place of a device: all that would be heard goes into this WAV file.
    explicit Speakers(const std::string& file);
    ~Speakers();
    Speakers(const Speakers&) = delete;

    bool Works() const { return device_ != 0 || writer_.joinable(); }

  private:
    uint32_t device_ = 0;
    std::atomic<bool> ends_ = false;
    std::thread writer_;
};

}  // namespace engine
