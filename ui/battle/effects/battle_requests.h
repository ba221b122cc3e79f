#pragma once

#include <span>

namespace game {

// An event with which the battle asks for something to be seen, and what BattleEffects, Flights and Drops
// make of it.
struct BattleRequest {
    void (*listen)();
    void (*ignore)();
};
std::span<const BattleRequest> AllBattleRequests();

}  // namespace game
