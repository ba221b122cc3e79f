#pragma once

namespace game {

struct HallMode;

// The mode that the gold button of the hall leads to: one that comes to an end, or else the last one that the
// player has used. Null without any.
const HallMode* NextMode();

}  // namespace game
