#pragma once

#include <cstdint>

struct SDL_AudioSpec;

namespace engine {

// The sound devices of this machine. All from any thread.
enum class SoundDevice { Speakers, Microphone };

// Nobody opens one, nor asks which there are, before the program has said that it uses them: one with a
// window does, tests and others leave them alone.
void UseSoundDevices(bool use);

bool HasMicrophone();
// It plays or hears at once. 0 when there is none, or others have it: the log says why. May take a second.
uint32_t OpenSoundDevice(SoundDevice device, const SDL_AudioSpec& wanted);
// Its callback isn't called any more when this returns. 0 is harmless.
void CloseSoundDevice(uint32_t device);

}  // namespace engine
