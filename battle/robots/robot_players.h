#pragma once

#include <cstdint>

#include "net/messages/rooms_records.h"

namespace game {

// Four neighbours in number look different from each other, and from the player among them.
S2C_ImageInfo RobotFace(int32_t number, const S2C_ImageInfo& player);

// A robot who fights side by side with people, as a room tells of its players: with the heroes of its plan,
// and the cards that all robots have.
S2C_RoomPlayerState GveRobotPlayer(int32_t session_id, int32_t robot_level, int32_t battle_level = 0);
// In a raid, nobody is told who is a robot, and which: it shows in their ids. 0 for people.
int32_t RaidRobotLevel(int32_t session_id);

}  // namespace game
