#pragma once

namespace game {

// Whether a chat with somebody can begin where the player is: only if the present state takes the answer
// (BaseGameState::TakeTempChats). After a battle and in it none does.
bool CanBeginChats();

}  // namespace game
