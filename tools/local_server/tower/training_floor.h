#pragma once

#include "net/messages/tower_records.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/server_feature.h"

namespace game {

// The reward of a training floor.
inline constexpr Prize floor_prize{.experience = 40, .silver = 120};
// The record with which a battle on the first floor begins, with the player's team. Trials for heroes' stones
// use it, too.
S2C_TowerEnterBattleNode EnterFloor(const Asked& asked);

// A floor that is fought outside of a climb, as by ./run --battle tower 1. It's also rewarded.
Messages TellTrainingFloor(const Asked& asked);
Messages BeginTrainingFloor(const Asked& asked);
Messages SettleTrainingFloor(const Asked& asked, const C2S_TowerBattleResult& result);

}  // namespace game
