#pragma once

#include "battle/raid/room_files.h"
#include "battle/recordings/battle_replay.h"

namespace game {

struct BattleConfigVO;

// ---- for battles that the server fights itself, on any thread. Their files come from GameService::content

// Loads the tables that battles read. The whole process shares them, so in tests those that a client has
// already loaded stay.
void LoadBattleTables(const ContentFiles& content);
// The map and the waves of a level. Throws if a file is missing.
RaidFiles LevelFilesOf(const ContentFiles& content, const BattleConfigVO& level);

}  // namespace game
