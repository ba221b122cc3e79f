#pragma once

#include <memory>
#include <optional>
#include <span>

#include "engine/audio/echo_tap.h"
#include "engine/voice/voice_frame.h"

namespace engine {

// Makes frames of what a microphone hears, without echo and noise. One thread.
class VoiceMouth {
  public:
    // What is played may come back as an echo. Null: nothing is played.
    explicit VoiceMouth(EchoTap* played);
    ~VoiceMouth();

    // A piece of 10 ms, which is cleaned. Every second one gives a frame, unless he is silent.
    std::optional<VoiceFrame> Take(std::span<float> piece, float volume);

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
