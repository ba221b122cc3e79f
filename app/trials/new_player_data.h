#pragma once

#include "engine/core/bytes.h"

namespace game {

// Fills the stores with what a new player has, as a server would tell of it: for screens that are tried
// without one. The tables are there already.
//
//     BecomeNewPlayer(SampleContent().Resource("new_player.bytes"));
void BecomeNewPlayer(engine::ByteView packed);

}  // namespace game
