#pragma once

#include <string>

#include "engine/math/vector.h"

namespace game {

struct StageFrame;

// Draws what somebody on the field says, beside the pixel of his head. Of the seconds for which his bubble is
// shown, so many have passed. False when it's over.
bool DrawSpeech(const StageFrame& frame, engine::Vec2 head, const std::string& text, float seconds,
                float seconds_shown = 3.5f);

}  // namespace game
