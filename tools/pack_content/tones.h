#pragma once

#include <string_view>

#include "engine/core/bytes.h"
#include "tools/pack_content/source.h"

namespace game {

// Makes a WAV file of some tones, a line for each: it glides from one pitch to another, and fades away.
//
//     # Hz from, Hz to, seconds, loudness up to 1
//     880 660 0.05 0.4
engine::Bytes MakeSound(std::string_view tones, std::string_view file, Problems& problems);

}  // namespace game
