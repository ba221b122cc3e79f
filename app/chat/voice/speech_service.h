#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/audio/audio_clip.h"
#include "engine/io/http.h"

namespace game {

// Asks the recogniser at engine::Device().speech what somebody says. `told` hears once, in a later frame:
// code 0 and the text, which is empty when nobody has spoken, or another code. Aborted, it hears that, too.
// Main thread only.
engine::HttpClient::Handle Recognise(const engine::Sound& said,
                                     std::function<void(int32_t code, const std::string& text)> told);

}  // namespace game
