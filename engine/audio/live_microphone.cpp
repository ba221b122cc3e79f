#include "engine/audio/live_microphone.h"

#include <SDL.h>
#include <algorithm>
#include <chrono>
#include <utility>

#include "engine/audio/mixer.h"
#include "engine/audio/sound_device.h"
#include "engine/core/crash.h"
#include "engine/core/guard.h"

namespace engine {

LiveMicrophone::LiveMicrophone(std::shared_ptr<const Sound> stand_in, Hear hear) : hear_(std::move(hear)) {
    if (stand_in) {
        stand_in_ = std::thread([this, sound = std::move(stand_in)] { Speak(sound); });
        return;
    }
    SDL_AudioSpec wanted{};
    wanted.freq = Mixer::rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 1;
    wanted.samples = 512;  // some devices know only powers of two
    wanted.userdata = this;
    wanted.callback = [](void* self, Uint8* bytes, int count) {
        const auto* const samples = reinterpret_cast<const float*>(bytes);
        static_cast<LiveMicrophone*>(self)->Take({samples, static_cast<size_t>(count) / sizeof(float)});
    };
    device_ = OpenSoundDevice(SoundDevice::Microphone, wanted);
}

LiveMicrophone::~LiveMicrophone() {
    CloseSoundDevice(device_);
    ends_ = true;
    if (stand_in_.joinable()) stand_in_.join();
}

// A device that has been pulled out goes on with silence. Where a sound server is between, it only isn't
// listed.
bool LiveMicrophone::Works() const {
    return stand_in_.joinable() ||
           (SDL_GetAudioDeviceStatus(device_) == SDL_AUDIO_PLAYING && HasMicrophone());
}

void LiveMicrophone::Take(std::span<const float> samples) {
    while (!samples.empty()) {
        const size_t taken = std::min(samples.size(), piece_.size() - held_);
        std::copy_n(samples.begin(), taken, piece_.begin() + held_);
        samples = samples.subspan(taken);
        held_ = (held_ + taken) % piece_.size();
        if (held_ == 0) Guard("microphone", [this] { hear_(piece_); });
    }
}

void LiveMicrophone::Speak(const std::shared_ptr<const Sound>& sound) {
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::milliseconds length(10), most_behind(200);
    BeginThread("Microphone");
    Mixer mixer;  // knows all rates
    mixer.Play(sound, {.loop = true});
    std::array<float, 960> both_sides;
    std::array<float, 480> piece;
    for (auto due = Clock::now() + length; !ends_; due += length) {
        std::this_thread::sleep_until(due);
        // Whoever has slept for long doesn't say all of that at once.
        if (Clock::now() - due > most_behind) due = Clock::now();
        mixer.Mix(both_sides);
        for (size_t i = 0; i < piece.size(); ++i) piece[i] = (both_sides[2 * i] + both_sides[2 * i + 1]) / 2;
        Take(piece);
    }
}

}  // namespace engine
