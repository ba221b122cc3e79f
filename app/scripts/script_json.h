#pragma once

#include <span>

#include "engine/script/sandbox.h"

namespace game {

// Json.Read(text, Class) answers tables, the outermost an object of that class if one is named;
// Json.Write(value).
extern const std::span<const engine::ScriptOffer> json_offers;

}  // namespace game
