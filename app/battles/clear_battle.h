#pragma once

namespace game {

// Ends the battle that runs, and drops all that has come with it: its thread, its picture, its map, what
// waits to be called. Only what its players did stays, for the settlement. It may always be called.
void ClearBattle();

}  // namespace game
