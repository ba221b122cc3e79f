#include "engine/audio/microphone.h"

#include <SDL.h>
#include <algorithm>
#include <cstdlib>
#include <utility>

#include "engine/audio/sound_device.h"
#include "engine/scene/runtime.h"

namespace engine {

namespace {

constexpr int rate = 16000;  // has all that makes a voice
constexpr size_t most_seconds = 120;

}  // namespace

Microphone::Microphone(std::shared_ptr<const Sound> stand_in)
    : stand_in_(std::move(stand_in)), began_(Runtime::Current().Clock().real_total) {
    if (stand_in_) {
        said_.rate = stand_in_->rate;
        said_.channels = stand_in_->channels;
        return;
    }
    said_.rate = rate;
    SDL_AudioSpec wanted{};
    wanted.freq = rate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 1;
    wanted.samples = 512;  // 32 ms
    device_ = OpenSoundDevice(SoundDevice::Microphone, wanted);
}

Microphone::~Microphone() {
    CloseSoundDevice(device_);
}

// What the device has heard lies in a queue of its own.
void Microphone::Take() {
    std::vector<int16_t>& samples = said_.samples;
    const size_t before = samples.size();
    const size_t most = most_seconds * static_cast<size_t>(said_.rate * said_.channels);
    if (stand_in_) {
        const auto frames =
            static_cast<size_t>((Runtime::Current().Clock().real_total - began_) * said_.rate);
        samples.resize(
            std::clamp(frames * static_cast<size_t>(said_.channels), before, std::max(before, most)));
        for (size_t i = before; i < samples.size(); ++i)
            samples[i] = stand_in_->samples[i % stand_in_->samples.size()];
    } else if (device_) {
        samples.resize(before + SDL_GetQueuedAudioSize(device_) / sizeof(int16_t));
        const auto bytes = static_cast<Uint32>((samples.size() - before) * sizeof(int16_t));
        samples.resize(before + SDL_DequeueAudio(device_, samples.data() + before, bytes) / sizeof(int16_t));
        samples.resize(std::min(samples.size(), most));
    }
}

float Microphone::Level() {
    Take();
    int loudest = 0;
    for (size_t i = seen_; i < said_.samples.size(); ++i)
        loudest = std::max(loudest, std::abs(int{said_.samples[i]}));
    seen_ = said_.samples.size();
    return static_cast<float>(loudest) / 32768;
}

const Sound& Microphone::SoFar() {
    Take();
    return said_;
}

Sound Microphone::Stop() {
    Take();
    stand_in_ = nullptr;
    CloseSoundDevice(std::exchange(device_, 0));
    return std::move(said_);
}

}  // namespace engine
