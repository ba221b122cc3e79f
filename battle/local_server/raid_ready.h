#pragma once

#include <cstdint>

#include "battle/local_server/prepared_battle.h"
#include "net/messages/raid_records.h"

namespace game {

// How one room of a raid begins, when a single player has robots beside him and in all other rooms. He sits
// in room 0. The rooms tell of the same raid: the same players, seed and states.
S2C_RaidReadyFinish RaidReadyOf(const PreparedBattle& battle, int32_t room_index);

// A player who brings all his heroes to a raid.
S2C_RaidReadyFinishPlayer RaiderOf(const S2C_RoomPlayerState& player);

}  // namespace game
