#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/core/ref.h"

namespace engine {

// Sound in memory. The channels of a frame stand side by side.
struct Sound {
    int rate = 44100;  // frames a second
    int channels = 1;  // 1 or 2
    std::vector<int16_t> samples;

    size_t Frames() const { return samples.size() / channels; }
    double Seconds() const { return static_cast<double>(Frames()) / rate; }
};

// From the bytes of an OGG (Vorbis) or WAV file, which may hold more than so much: the rest is left out.
// Broken ones give nothing, and a warning in the log. Any thread.
std::shared_ptr<const Sound> DecodeSound(ByteView file, int most_seconds = 900);
// An OGG file of what somebody says: some 4 kB for each second. Any thread.
Bytes EncodeVoice(const Sound& voice);

// A sound that sources can play. Whoever made it owns it; what is playing plays on without it.
class AudioClip final : public Referable {
  public:
    explicit AudioClip(std::shared_ptr<const Sound> sound) : sound_(std::move(sound)) {}
    static std::unique_ptr<AudioClip> Silence(double seconds);

    double Length() const { return sound_->Seconds(); }
    const std::shared_ptr<const Sound>& Samples() const { return sound_; }

  private:
    std::shared_ptr<const Sound> sound_;
};

}  // namespace engine
