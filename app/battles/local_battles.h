#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/battle.h"

namespace game {

// Tells the battle server on this machine who fights, and what was made ready. Once, at the start.
void ConnectLocalServer();
// Its messages reach the same handlers as those of the game server. In each fixed step.
void DeliverLocalMessages();
// What a hero wears, as the game server would tell it to a battle.
std::vector<S2C_GveEquipBattle> GetHeroBattleEquips(int32_t hero_id);

}  // namespace game
