#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <thread>

#include "engine/audio/audio_clip.h"

namespace engine {

// Hands on what the microphone hears while it lives, in pieces of 10 ms at Mixer::rate, on a thread of its
// own.
class LiveMicrophone {
  public:
    using Hear = std::function<void(std::span<float> piece)>;

    // Opening a device may take a second. A stand-in is heard in its place, again and again.
    LiveMicrophone(std::shared_ptr<const Sound> stand_in, Hear hear);
    ~LiveMicrophone();
    LiveMicrophone(const LiveMicrophone&) = delete;

    // False when nothing will come: there is none, or none any more, or others have it.
    bool Works() const;

  private:
    void Take(std::span<const float> samples);
    void Speak(const std::shared_ptr<const Sound>& sound);

    Hear hear_;
    std::array<float, 480> piece_;
    size_t held_ = 0;  // samples of the piece
    uint32_t device_ = 0;
    std::atomic<bool> ends_ = false;
    std::thread stand_in_;
};

}  // namespace engine
