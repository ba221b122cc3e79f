#pragma once

#include "app/rooms/room_rules.h"

namespace game {

// The room in which two players begin a climb. Its level is the difficulty.
extern const RoomRules tower_team_room;
// The room in which both meet before a battle that needs them. Its level is that of the battle.
extern const RoomRules tower_battle_room;

}  // namespace game
