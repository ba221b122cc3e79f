#pragma once

#include "net/messages/battle_records.h"
#include "tools/local_server/rooms/rooms.h"
#include "tools/local_server/server_feature.h"

namespace game {

// Saves a replay of the battle, which all players can watch. A battle is saved once for all who fought in it,
// and each level only keeps the latest ones.
void KeepReplay(const Asked& asked, const Room& room, const C2S_SendGVEBattleResult& result);

}  // namespace game
