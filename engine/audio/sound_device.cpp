#include "engine/audio/sound_device.h"

#include <SDL.h>
#include <atomic>
#include <mutex>

#include "engine/core/log.h"

namespace engine {

namespace {

std::atomic<bool> uses_devices = false;
// SDL counts its users, and finds room for a new device, without a lock.
std::mutex device_mutex;

}  // namespace

void UseSoundDevices(bool use) {
    uses_devices = use;
}

bool HasMicrophone() {
    const std::lock_guard lock(device_mutex);
    if (!uses_devices || SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    const bool is_there = SDL_GetNumAudioDevices(SDL_TRUE) > 0;
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return is_there;
}

uint32_t OpenSoundDevice(SoundDevice device, const SDL_AudioSpec& wanted) {
    const std::lock_guard lock(device_mutex);
    const bool hears = device == SoundDevice::Microphone;
    const char* const effect = hears ? "The microphone hears nothing: " : "There is no sound: ";
    if (!uses_devices) {
        LogInfo(effect, "this program uses no sound devices");
        return 0;
    }
    uint32_t opened = 0;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        opened = SDL_OpenAudioDevice(nullptr, hears, &wanted, nullptr, 0);
        if (!opened) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    if (opened) {
        SDL_PauseAudioDevice(opened, 0);
    } else {
        LogWarning(effect, SDL_GetError());
    }
    return opened;
}

void CloseSoundDevice(uint32_t device) {
    if (!device) return;
    const std::lock_guard lock(device_mutex);
    SDL_CloseAudioDevice(device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

}  // namespace engine
