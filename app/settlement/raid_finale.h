#pragma once

namespace game {

struct BattleEnd;

// How a room of a raid ends, by its level and phase: somebody says what follows, the dragon shows itself, or
// what was defended falls. False when there's nothing to wait for.
bool PlayRaidFinale(const BattleEnd& end);

}  // namespace game
