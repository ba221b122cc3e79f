#pragma once

#include <string>
#include <string_view>

namespace game {

// Builds what the scene of this name shows: the sky, and canvases with all screens that belong to them.
void BuildCanvases(std::string_view scene);

// Registers the scene of a battle, which levels name as they like, with its canvas. The field comes with the
// battle itself.
void DefineBattleScene(const std::string& name);

// Gives each screen of the canvases an address by its scene and the name of its field, such as
// "main/error_ui", under which it can be looked at alone: ./run --screen main/error_ui
void DefineScreensOfCanvases();

}  // namespace game
