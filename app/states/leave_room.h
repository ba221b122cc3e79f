#pragma once

#include "engine/core/callback.h"

namespace game {

// For what leads away from wherever the player stands. Out of a room the server lets him go first; if it
// says nothing for 20 s, he stays, and `stays` runs in place of `jump`. The latest call counts.
void LeaveRoomThen(const engine::Callback<void()>& jump, const engine::Callback<void()>& stays = {});

}  // namespace game
