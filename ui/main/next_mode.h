#pragma once

namespace game {

struct HallMode;

// What the gold button of the hall leads to: a mode that comes to an end, and then where the player was last.
// Null without any.
const HallMode* NextMode();

}  // namespace game
