#pragma once

namespace game {

// Whether the player can begin a chat with somebody where he is: only if the present state takes the answer
// and is no page that leaves others in peace (BaseGameState::TakeTempChats). After a battle and in it none
// does.
bool CanBeginChats();

}  // namespace game
