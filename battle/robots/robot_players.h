#pragma once

#include <cstdint>

#include "net/messages/rooms.h"

namespace game {

// A robot who fights side by side with people, as a room tells of its players: with the heroes of its plan,
// and the cards that all robots have.
S2C_RoomPlayerState GveRobotPlayer(int32_t session_id, int32_t robot_level);

}  // namespace game
