#pragma once

#include <string_view>

#include "engine/scene/runtime.h"

namespace game {

// Builds what the scene of this name shows: its canvases, with all screens that belong to them.
void BuildCanvases(std::string_view scene);

// Defines all scenes that hold nothing but canvases, and gives each of their screens an address by the name
// of its field, such as "main/error_ui", under which it can be looked at alone.
void DefineCanvasScenes(engine::Runtime& runtime);

}  // namespace game
