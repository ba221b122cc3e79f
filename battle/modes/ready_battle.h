#pragma once

#include <cstdint>

#include "config/constants/game_mode.h"
#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "net/messages/pvp.h"
#include "net/messages/story.h"
#include "net/messages/tower.h"
#include "net/messages/win_or_die.h"

namespace game {

// Makes ready the battle of a tower or stone, whose mode (BattleUserDB), tables and waves
// (BattleConfigManager) are there already: its players, its random numbers, and the frames that were played
// without this client. The battle of before ends. What is left is to enter it
// (BattleSyncFrameManager::InitData).
void ReadyTowerBattle(const S2C_TowerReadyFinishData& ready, int32_t own_session_id);
// The same for modes whose players have met in a room.
void ReadyRoomBattle(const S2C_ReadyFinishData& ready, int32_t own_session_id);
void ReadyBsyzBattle(const S2C_WinOrDieReadyFinishData& ready, int32_t own_session_id);
void ReadyJskpBattle(const S2C_ZombieReadyFinishData& ready, int32_t own_session_id);
void ReadyEndlessBattle(const S2C_EndlessGVEReadyFinishData& ready, int32_t own_session_id);
// And where two sides fight, at the level that was chosen before.
void ReadyPvpBattle(const S2C_PVPReadyFinishData& ready, int32_t own_session_id);
// What is different in this battle. Only ranked duels have something of the kind; 0: nothing.
int32_t RandomEventOf(GameMode mode, int32_t random_seed);

}  // namespace game
