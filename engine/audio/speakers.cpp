#include "engine/audio/speakers.h"

#include <SDL.h>
#include <algorithm>
#include <array>
#include <chrono>
#include <memory>
#include <span>

#include "engine/audio/audio_source.h"
#include "engine/audio/mixer.h"
#include "engine/audio/sound_device.h"
#include "engine/audio/wav_file.h"
#include "engine/core/crash.h"
#include "engine/core/log.h"

namespace engine {

namespace {

constexpr int piece_frames = 512;  // 11 ms: with more, friends in a room would be heard later

void FillNext(std::span<float> frames) {
    Mixer::Shared().Mix(frames);
    if (!AudioListener::Exists()) std::fill(frames.begin(), frames.end(), 0.0f);
}

}  // namespace

Speakers::Speakers() {
    SDL_AudioSpec wanted{};
    wanted.freq = Mixer::rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = piece_frames;
    wanted.callback = [](void*, Uint8* bytes, int count) {
        FillNext({reinterpret_cast<float*>(bytes), static_cast<size_t>(count) / sizeof(float)});
    };
    device_ = OpenSoundDevice(SoundDevice::Speakers, wanted);
}

Speakers::Speakers(const std::string& path) {
    auto file = std::make_unique<WavFile>(path);
    if (!file->Works()) {
        LogWarning("There is no sound: ", path, " cannot be written");
        return;
    }
    writer_ = std::thread([this, file = std::move(file)] {
        using Clock = std::chrono::steady_clock;
        BeginThread("Speakers");
        std::array<float, size_t{2} * piece_frames> frames;
        const Clock::time_point began = Clock::now();
        for (int64_t written = 0; !ends_; written += piece_frames) {
            std::this_thread::sleep_until(began +
                                          std::chrono::microseconds(written * 1'000'000 / Mixer::rate));
            FillNext(frames);
            file->Write(frames);
        }
    });
}

Speakers::~Speakers() {
    CloseSoundDevice(device_);
    ends_ = true;
    if (writer_.joinable()) writer_.join();
}

}  // namespace engine
