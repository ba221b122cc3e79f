#pragma once

#include "battle/raid/room_files.h"
#include "battle/recordings/battle_replay.h"

namespace game {

struct BattleConfigVO;

// For battles that the server fights itself, on whichever thread. Their files are GameService::content.

// Makes the tables known to them. They are the same for the whole process: those that a client in it has read
// already stay.
void LoadBattleTables(const ContentFiles& content);
// Where a level is fought, and who comes. Throws when a file is missing.
RaidFiles LevelFilesOf(const ContentFiles& content, const BattleConfigVO& level);

}  // namespace game
