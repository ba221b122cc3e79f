#pragma once

#include "app/rooms/room_rules.h"

namespace game {

// Where two players begin a climb; its level is the difficulty.
extern const RoomRules tower_team_room;
// Where they meet before a battle that needs both; its level is that of the battle.
extern const RoomRules tower_battle_room;

}  // namespace game
