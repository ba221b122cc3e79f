#pragma once

#include <cstdint>
#include <vector>

#include "app/handlers/listener.h"
#include "config/constants/define.h"
#include "net/messages/battle.h"
#include "net/messages/message_ids.h"

namespace game {

struct C2S_StartBattle;

// Tells the battle server on this machine who fights, and what was made ready. Once, at the start.
void ConnectLocalServer();
// Starts the battle that the BattleReadyManager has, by the request of its mode: TOWER_START_BATTLE...
void StartLocalBattle(Request<C2S_StartBattle> request, int32_t room_id = DEFINE::TRAIN_ROOM_ID);
// Hears the answer to what somebody asks before the next battle: what the player brings along. Whoever calls
// it forgets the question before, whose answer may come late.
struct Preparation : Listener {
    using Listener::Listen, Listener::EndListening;
};
Preparation& NextBattle();
// Its messages reach the same handlers as those of the game server. In each fixed step.
void DeliverLocalMessages();
// What a hero wears, as the game server would tell it to a battle.
std::vector<S2C_GveEquipBattle> GetHeroBattleEquips(int32_t hero_id);
// The same of the current pet, with its accessories.
std::vector<S2C_GveEquipBattle> GetPetBattleEquips();
// All that there are, for battles that no server has prepared.
S2C_FormationEquipCombineBattleInfo GetBattleFormations();

}  // namespace game
