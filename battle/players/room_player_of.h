#pragma once

#include "net/messages/battle.h"
#include "net/messages/pvp.h"
#include "net/messages/story.h"
#include "net/messages/win_or_die.h"

namespace game {

// The player whom a mode describes in its own way, as the rooms of most modes do.
S2C_RoomPlayerState RoomPlayerOf(const S2C_WinOrDieRoomPlayerState& player);
S2C_RoomPlayerState RoomPlayerOf(const S2C_ZombieRoomPlayerState& player);
S2C_RoomPlayerState RoomPlayerOf(const S2C_PVPReadyFinishPlayerState& player);

}  // namespace game
