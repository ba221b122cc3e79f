#pragma once

#include <array>
#include <cstdint>
#include <limits>

namespace engine {

// How much later some frames of a voice come than the fastest ones of the last seconds. All times in ms.
class VoiceLateness {
  public:
    // When a frame came, less the time by its number.
    void Add(double transit);
    bool IsKnown() const { return count_ > 0; }
    double Fastest() const { return std::min(before_, recent_); }
    // How long after the fastest a frame is heard, so that nearly all are there by then.
    double Target() const;

  private:
    static constexpr int step = 4;  // ms, of the counted ones
    static constexpr double never = std::numeric_limits<double>::infinity();

    std::array<float, 64> shares_{};  // of the frames that were so many steps late
    float all_shares_ = 0;
    // The fastest in this window of time, and in the one before it.
    double recent_ = never, before_ = never;
    uint64_t count_ = 0;
};

}  // namespace engine
