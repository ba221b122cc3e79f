#pragma once

#include "net/messages/battle.h"
#include "tools/local_server/rooms/rooms.h"
#include "tools/local_server/server_feature.h"

namespace game {

// Keeps a battle that is over for this player, so that everybody can watch it: once for all who fought there,
// and the latest ones of each level.
void KeepReplay(const Asked& asked, const Room& room, const C2S_SendGVEBattleResult& result);

}  // namespace game
