#pragma once

#include <functional>

#include "net/messages/raid_records.h"

namespace game {

// The phase that begins with this battle. By hand they are named by level and, perhaps, phase and difficulty:
// 4, 42, 421. 0: the first one of all.
S2C_RaidStartBattleInfo FindRaid(int32_t battle_or_digits);

// Loads what the other rooms of a raid are fought with on this machine, into BattleReady::raid_files. Then
// `loaded` is called on the main thread: false when some of it is missing. Only the latest call counts.
void LoadRaidFiles(const S2C_RaidStartBattleInfo& raid, std::function<void(bool success)> loaded);

}  // namespace game
