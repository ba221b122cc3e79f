#pragma once

#include "ui/scripts/hosted_screen_ui.h"

namespace game {

// Open modes first: those that the player fights alone, then with others, then against others. Closed ones
// follow.
HostedPage AllModes();

}  // namespace game
