#pragma once

#include <functional>

#include "net/messages/battle_records.h"
#include "tools/local_server/rooms/rooms.h"
#include "tools/local_server/server_feature.h"

namespace game {

// Whoever comes among so many first of a ranking isn't believed: the server fights his battle, too.
constexpr int32_t proven_places = 10;

// Called while he's still in a battle of friends, whose end he has reported. `keep` gets its result when the
// server has fought it again on another thread, which takes about a hundredth of the time that it took. That
// is forgotten if the server ends before.
using KeepProven = std::function<void(const Asked& asked, const C2S_SendGVEBattleResult& result)>;
void ProveRun(const Asked& asked, const Room& room, KeepProven keep);

}  // namespace game
