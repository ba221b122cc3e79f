#pragma once

#include <array>
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <span>

namespace engine {

// The latest second of what the mixer has mixed, for whoever has to tell it from what the microphone hears.
// Neither side ever waits for the other.
class EchoTap {
  public:
    void Write(std::span<const float> both_sides);  // the mixing thread
    // One channel. False: so much hasn't been mixed yet. One other thread.
    bool Read(std::span<float> piece);

  private:
    static constexpr size_t room = 48000;

    // Whoever reads too late may find newer ones in between.
    std::array<std::atomic<float>, room> samples_{};
    std::atomic<uint64_t> written_ = 0;  // samples, since the beginning
    uint64_t read_ = 0;
};

}  // namespace engine
