#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "tools/local_server/rooms/rooms.h"
#include "tools/local_server/tower/tower_record.h"

namespace game {

// The battle that a player is fighting together with another one.
struct TowerBattle {
    int32_t place = TowerRecord::alone;  // of his climb; `alone` if he only helps
    int32_t hp = 0;                      // of the base, at the beginning
};
std::optional<TowerBattle> TowerBattleOf(const Asked& asked);

// Called when the battle begins. A sample player who helps places his heroes now.
void BeginTowerBattle(const Asked& asked);
// Ends the battle for the player, who goes on alone.
void FinishTowerBattle(const Asked& asked, bool is_won);

// The id of the climb of two that the room's battle belongs to; empty if it belongs to none.
std::string TeamOf(const Room& room);

}  // namespace game
