#pragma once

#include <cstdint>

struct SDL_AudioSpec;

namespace engine {

// The sound devices of this machine. Nobody opens one, nor asks which there are, before the program has said
// that it uses them: tests and clients without a window leave them alone. From any thread.
enum class SoundDevice { Speakers, Microphone };

void UseSoundDevices(bool use);

bool HasMicrophone();
// From now on it plays or hears. 0 when there is none, or others have it: the log says why. May take a
// second.
uint32_t OpenSoundDevice(SoundDevice device, const SDL_AudioSpec& wanted);
// Its callback isn't called any more when this returns. 0 is harmless.
void CloseSoundDevice(uint32_t device);

}  // namespace engine
