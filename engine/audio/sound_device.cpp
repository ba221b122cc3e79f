#include "engine/audio/sound_device.h"

#include <SDL.h>
#include <atomic>
#include <mutex>

#include "engine/core/log.h"

namespace engine {

namespace {

std::atomic<bool> uses_devices = false;
// SDL finds room for a new device without a lock, and counts its users without one. Only the first is held
// for long: whoever asks for a microphone doesn't wait until one is open.
std::mutex device_mutex, user_mutex;

bool BeginUse() {
    const std::lock_guard lock(user_mutex);
    return SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
}
void EndUse() {
    const std::lock_guard lock(user_mutex);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

}  // namespace

void UseSoundDevices(bool use) {
    uses_devices = use;
}

bool HasMicrophone() {
    if (!uses_devices || !BeginUse()) return false;
    const bool is_there = SDL_GetNumAudioDevices(SDL_TRUE) > 0;
    EndUse();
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
    if (BeginUse()) {
        opened = SDL_OpenAudioDevice(nullptr, hears, &wanted, nullptr, 0);
        if (!opened) EndUse();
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
    EndUse();
}

}  // namespace engine
