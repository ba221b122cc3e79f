#pragma once

#include <string>

#include "battle/recordings/battle_replay.h"

namespace game {

// The files of levels below a folder of packed tables. Asking for one that isn't there throws.
ContentFiles LevelFilesIn(std::string folder);
// Where battles find theirs that are played without a content host. Set before the first one.
ContentFiles& LevelFiles();

}  // namespace game
