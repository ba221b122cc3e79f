#pragma once

#include "net/messages/battle_records.h"
#include "net/messages/pvp_records.h"
#include "net/messages/story_records.h"
#include "net/messages/win_or_die_records.h"

namespace game {

// The player whom a mode describes in its own way, as the rooms of most modes do.
S2C_RoomPlayerState RoomPlayerOf(const S2C_WinOrDieRoomPlayerState& player);
S2C_RoomPlayerState RoomPlayerOf(const S2C_ZombieRoomPlayerState& player);
S2C_RoomPlayerState RoomPlayerOf(const S2C_PVPReadyFinishPlayerState& player);

}  // namespace game
