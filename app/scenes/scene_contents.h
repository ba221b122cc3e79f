#pragma once

namespace game {

// Tells the engine what stands in each scene of the client, and in the templates of its screens. Once, before
// the first scene is loaded.
void DefineScenes();

}  // namespace game
