#pragma once

namespace game {

// Whether a field has ended because the player has pressed Enter in it: then he wants what he has typed. Else
// he has only left it.
bool HasEntered();

}  // namespace game
