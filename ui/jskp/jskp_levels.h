#pragma once

#include "ui/scripts/hosted_screen_ui.h"

namespace game {

// The cities that the player's monsters can attack, each as a row.
HostedPage JskpLevels();

}  // namespace game
