#pragma once

namespace game {

// Plays along with whoever else is on the server, by itself and for ever: joins the first room that opens,
// gets ready, fights, and comes back into the room. Begins in the hall.
void PlayAlong();

}  // namespace game
