#pragma once

#include <span>

#include "engine/script/sandbox.h"

namespace game {

// HallModes() answers all modes of the game, those that are open first, and EnterMode(mode.id) leads into
// one.
extern const std::span<const engine::ScriptOffer> mode_offers;

}  // namespace game
