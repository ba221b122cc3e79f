#pragma once

namespace game {

// Whether a chat with somebody can begin where the player is: only if the present state takes the answer
// (BaseGameState::TakeTempChats), and has pages for it in its chat. After a battle and in it none does.
bool CanBeginChats();

}  // namespace game
