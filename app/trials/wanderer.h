#pragma once

namespace game {

// Touches, pulls and types at random for as long, in seconds, and comes back into the hall from wherever that
// leads: what somebody will do one day. The log tells of each touch, and of what breaks.
void Wander(int seconds);

}  // namespace game
