#pragma once

namespace game {

// Tells the battle server on this machine who fights, and what was made ready. Once, at the start.
void ConnectLocalServer();
// Its messages reach the same handlers as those of the game server. In each fixed step.
void DeliverLocalMessages();

}  // namespace game
