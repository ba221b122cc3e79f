#pragma once

#include <functional>
#include <memory>

#include "engine/audio/sound_stream.h"
#include "engine/voice/voice_frame.h"

namespace engine {

// Somebody's voice as it comes out of the network: in order, without gaps, and as early as the network
// allows. In other words a jitter buffer: VoiceArrivals has what waits, and knows from VoiceLateness for how
// long; VoicePace keeps to that by making each VoicePiece a little longer or shorter.
class VoiceStream final : public SoundStream {
  public:
    // The clock says when frames come, and when they are heard.
    explicit VoiceStream(std::function<double()> milliseconds);
    ~VoiceStream() override;

    void Take(VoiceFrame frame);  // any thread
    void Read(std::span<float> samples) override;

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
