#pragma once

#include <span>

#include "engine/script/sandbox.h"

namespace game {

// Functions for scripts: HallModes() returns all modes of the game, open ones first, and EnterMode(mode.id)
// goes into one.
extern const std::span<const engine::ScriptOffer> mode_offers;

}  // namespace game
