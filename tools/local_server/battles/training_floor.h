#pragma once

#include "net/messages/tower.h"
#include "tools/local_server/server_feature.h"

namespace game {

// A floor of the tower that is fought outside of any climb, as by ./run --battle tower 1. It pays as well.
Messages TellTrainingFloor(const Asked& asked);
Messages BeginTrainingFloor(const Asked& asked);
Messages SettleTrainingFloor(const Asked& asked, const C2S_TowerBattleResult& result);

}  // namespace game
