#pragma once

#include "tools/local_server/server_feature.h"

namespace game {

// Sends the player's progress in the story and his stamina.
Messages TellStory(const Asked& asked);
// Opens all levels of the story. For developers.
Messages OpenStory(const Asked& asked);

}  // namespace game
