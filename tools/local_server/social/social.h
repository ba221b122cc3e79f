#pragma once

#include "tools/local_server/server_feature.h"

namespace game {

// Those who would like to be the player's friend, and still wait for an answer.
Messages AskForFriendship(const Asked& asked);

}  // namespace game
