#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <span>

#include "engine/voice/voice_frame.h"

namespace engine {

// What has been decoded and is about to be heard: about 20 ms.
class VoicePiece {
  public:
    bool Empty() const { return read_ == size_; }
    // As many as there are, or as fit.
    size_t Read(std::span<float> samples);

    // To be filled with a whole frame.
    std::span<float, VoiceFrame::samples> Renew();

    // Takes one period of the wave out, or repeats it, where nobody hears that: right after Renew. Answers
    // how many ms longer it has got, below 0 for shorter, and 0 when it can't be done here. One in haste is
    // content with what sounds a little odd.
    double Shorten(bool in_haste) { return Stretch(true, in_haste); }
    double Lengthen() { return Stretch(false, false); }

  private:
    static constexpr size_t least_period = 120, most_period = 480;  // samples: 400 to 100 Hz

    double Stretch(bool shorter, bool in_haste);
    // 0: it has none.
    size_t FindPeriod(bool in_haste) const;

    std::array<float, VoiceFrame::samples + most_period> samples_{};
    size_t read_ = 0, size_ = 0;
};

}  // namespace engine
