#pragma once

#include "net/messages/tower.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/server_feature.h"

namespace game {

// What a floor brings.
inline constexpr Prize floor_prize{.experience = 40, .silver = 120};
// The player's team, as it is on the first floor. Stones are won with it, too.
S2C_TowerEnterBattleNode EnterFloor(const Asked& asked);

// A floor of the tower that is fought outside of any climb, as by ./run --battle tower 1. It pays as well.
Messages TellTrainingFloor(const Asked& asked);
Messages BeginTrainingFloor(const Asked& asked);
Messages SettleTrainingFloor(const Asked& asked, const C2S_TowerBattleResult& result);

}  // namespace game
