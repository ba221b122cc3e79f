#pragma once

#include "tools/local_server/rooms/rooms.h"
#include "tools/local_server/server_feature.h"

namespace game {

// Whoever comes among so many first of a ranking isn't believed: the server fights his battle, too.
constexpr int32_t proven_places = 10;

// Called when a player in a room for levels (gve), the abyss or bosses of the week (mgve) has reported the
// end of their battle. The server fights it again on another thread, which takes about a hundredth of the
// time that it took, and then ranks him for what has come of that, also after a new start.
void ProveRun(const Asked& asked, const Room& room);

}  // namespace game
