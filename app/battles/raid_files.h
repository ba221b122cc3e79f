#pragma once

#include <functional>

#include "net/messages/raid.h"

namespace game {

// Loads what the other rooms of a raid are fought with on this machine, into BattleReady::raid_files. Then
// `loaded` is called on the main thread: false when some of it is missing. Only the latest call counts.
void LoadRaidFiles(const S2C_RaidStartBattleInfo& raid, std::function<void(bool success)> loaded);

}  // namespace game
