#pragma once

#include "tools/local_server/server_feature.h"

namespace game {

// How far the player has come, and the stamina that he has left.
Messages TellStory(const Asked& asked);
// All of its levels, for whoever develops the game.
Messages OpenStory(const Asked& asked);

}  // namespace game
