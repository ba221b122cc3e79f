#pragma once

#include <cstdint>
#include <string>

namespace game {

// A battle that is to be fought without the way to it, by the name of its mode. Level 0 is the next one.
struct BattleRequest {
    std::string name;
    int32_t level = 0;
};

// Asks for it, in the hall. Throws when no family has such a battle, and names those that there are.
void StartBattle(const BattleRequest& request);

// Whether the battle that has begun needs nobody but the heroes that the player has brought along. Where they
// are bought, somebody has to play.
bool IsFoughtAlone();

// Gives the next command of somebody who plays well, as soon as the battle takes commands. Heroes who were
// brought along all go at once onto the pads that a recorded battle of the same mode uses.
void FightOn();

// From now on it runs eight times as fast.
void HurryBattle();

}  // namespace game
