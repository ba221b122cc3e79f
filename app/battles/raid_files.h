#pragma once

#include <functional>

#include "net/messages/raid_records.h"

namespace game {

// As they are named by hand. The digits are level and, perhaps, phase, difficulty and room: 4, 42, 421, 4210.
// None: the first one of all.
S2C_RaidStartBattleInfo RaidOfDigits(int32_t digits);

// Loads what the other rooms of a raid are fought with on this machine, into BattleReady::raid_files. Then
// `loaded` is called on the main thread: false when some of it is missing. Only the latest call counts.
void LoadRaidFiles(const S2C_RaidStartBattleInfo& raid, std::function<void(bool success)> loaded);

}  // namespace game
