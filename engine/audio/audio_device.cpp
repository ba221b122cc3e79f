#include "engine/audio/audio_device.h"

#include <SDL.h>
#include <algorithm>
#include <span>

#include "engine/audio/audio_source.h"
#include "engine/audio/mixer.h"
#include "engine/core/log.h"

namespace engine {

namespace {

// On a thread of the device's own.
void Fill(void*, Uint8* bytes, int count) {
    const std::span frames(reinterpret_cast<float*>(bytes), static_cast<size_t>(count) / sizeof(float));
    Mixer::Shared().Mix(frames);
    if (!AudioListener::Exists()) std::fill(frames.begin(), frames.end(), 0.0f);
}

}  // namespace

AudioDevice::AudioDevice() {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        SDL_AudioSpec wanted{};
        wanted.freq = Mixer::rate;
        wanted.format = AUDIO_F32SYS;
        wanted.channels = 2;
        wanted.samples = 1024;  // 21 ms
        wanted.callback = &Fill;
        device_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
        if (!device_) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    if (device_) {
        SDL_PauseAudioDevice(device_, 0);
    } else {
        LogWarning("There is no sound: ", SDL_GetError());
    }
}

AudioDevice::~AudioDevice() {
    if (!device_) return;
    SDL_CloseAudioDevice(device_);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

}  // namespace engine
