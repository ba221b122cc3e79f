#pragma once

#include <optional>
#include <string_view>

#include "app/tutorials/step_words.h"

namespace game {

// What the steps of the hall ask about the player, by their words: {"playlevel", {"2"}}. Nothing for a word
// that isn't about him. Values that should be numbers and aren't make it false; a comparison that nobody
// knows counts as `otherwise`.
std::optional<bool> HallFact(std::string_view word, const StepValues& values, bool otherwise);

}  // namespace game
