#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "tools/local_server/rooms/rooms.h"
#include "tools/local_server/tower/tower_record.h"

namespace game {

// The battle that a player fights beside another one just now.
struct TowerBattle {
    int32_t place = TowerRecord::alone;  // his climb that it belongs to; in none of his he only helps
    int32_t hp = 0;                      // of the base, at the beginning
};
std::optional<TowerBattle> TowerBattleOf(const Asked& asked);

// The fight begins: who helps without a client does his part.
void BeginTowerBattle(const Asked& asked);
// It's over for him, and he goes on alone.
void FinishTowerBattle(const Asked& asked, bool is_won);

// The climb of two that a room's battle belongs to; empty for one of none.
std::string TeamOf(const Room& room);

}  // namespace game
