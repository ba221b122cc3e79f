#pragma once

#include <cstdint>

#include "ui/scripts/hosted_screen_ui.h"

namespace game {

// All phases of raids of a difficulty, and how far the player has come. The next one for him is chosen.
HostedPage RaidPhasesOf(int32_t difficulty);

}  // namespace game
