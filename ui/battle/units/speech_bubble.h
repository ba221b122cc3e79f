#pragma once

#include <string>

#include "engine/math/vector.h"

namespace game {

struct StageFrame;

// What somebody on the field says, beside the pixel where his head is. It's there for 3.5 seconds, of which
// so many have passed. False when it's over.
bool DrawSpeech(const StageFrame& frame, engine::Vec2 head, const std::string& text, float seconds);

}  // namespace game
