#pragma once

#include <vector>

#include "net/messages/battle_records.h"
#include "net/messages/items.h"
#include "tools/local_server/server_feature.h"

namespace game {

// The formulas by which players combine equipment in battles. Each raid that is won up to its end raises one.
std::vector<S2C_EquipCombineInfo> FormulasOf(const Asked& asked);
// The same, as the client keeps them.
S2C_GveEquipPackage MakingOf(const Asked& asked);
// His magic formations, with the places of which he knows what stone they ask for.
std::vector<S2C_FormationEquipCombineInfo> FormationsOf(const Asked& asked);
// Keeps what he has found out about them in a battle.
void LearnFormations(const Asked& asked, const C2S_SendGVEBattleResult& result);

}  // namespace game
