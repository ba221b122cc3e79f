#pragma once

#include <cstdint>
#include <memory>

#include "engine/audio/audio_clip.h"

namespace engine {

// Hears what somebody says, from its making on. Another sound may stand in for the device: it's heard again
// and again, as long as it goes on by the clock of the frames. Main thread only.
//
//     Microphone microphone;
//     ...microphone.Level()...  // each frame
//     Sound said = microphone.Stop();
class Microphone {
  public:
    explicit Microphone(std::shared_ptr<const Sound> stand_in = nullptr);
    ~Microphone();
    Microphone(const Microphone&) = delete;

    // False when nothing will come: there is none, or others have it.
    bool Works() const { return device_ != 0 || stand_in_; }
    // How loud it has been since the last call, 0 to 1.
    float Level();
    // What has been said until now. It goes on hearing.
    const Sound& SoFar();
    // All that has been said, but no more than two minutes. It hears nothing any more.
    Sound Stop();

  private:
    void Take();

    std::shared_ptr<const Sound> stand_in_;
    double began_ = 0;  // by the clock's real time
    uint32_t device_ = 0;
    Sound said_;
    size_t seen_ = 0;  // samples, by Level
};

}  // namespace engine
