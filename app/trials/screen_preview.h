#pragma once

#include <string>

namespace engine {
class SceneObject;
}

namespace game {

// Throws when no screen has the address, and names those that are most like it.
void CheckScreen(const std::string& address);
// A canvas with the screen of an address, which is made anew whenever a file of the assets has changed: for
// those at work on its layout file. Behind one of a battle is a recorded battle of its mode.
void BuildScreenPreview(const std::string& address);
// The same in two steps: the canvas with what lies behind the screen, and the screen.
engine::SceneObject& BuildBehindScreen(const std::string& address);
void AddScreen(engine::SceneObject& canvas, const std::string& address);
// The same over the running game, until it's closed.
void ShowScreen(const std::string& address);
// Paintings from the bundles of a folder, which the game would download.
void UseArt(const std::string& folder);
// The tables and texts that its things and names are in, and a new player who owns some of them, as packed in
// a folder.
void ReadContent(const std::string& folder);

}  // namespace game
