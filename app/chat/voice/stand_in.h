#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/audio/audio_clip.h"

namespace game {

// What the microphone of this file hears (engine::Device().microphone); null: no file is named, so the device
// itself is heard. None: the file can't be read, and nothing is heard.
std::optional<std::shared_ptr<const engine::Sound>> StandIn(const std::string& file);

}  // namespace game
