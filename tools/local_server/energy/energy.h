#pragma once

#include "tools/local_server/server_feature.h"

namespace game {

// How much of it the player has, and how often he has bought some today.
Messages TellEnergy(const Asked& asked);

}  // namespace game
