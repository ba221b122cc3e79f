#pragma once

#include <cstdint>

#include "battle/loop/battle_start.h"
#include "net/messages/battle_records.h"
#include "net/messages/endless_records.h"
#include "net/messages/pvp_records.h"
#include "net/messages/raid_records.h"
#include "net/messages/story_records.h"
#include "net/messages/tower_records.h"
#include "net/messages/win_or_die_records.h"

namespace game {

// How every battle begins, in a window, a test or a replay. The one of before ends, and nothing of it is
// left. The tables are those of the level; its waves and its map come next
// (BattleConfigManager::AddConfigData).
void BeginBattle(const BattleStart& start);

// Then come the players of a tower or stone, with its random numbers, and the frames that were played without
// this client. What is left is to enter the battle (BattleSyncFrameManager::InitData).
void ReadyTowerBattle(const S2C_TowerReadyFinishData& ready, int32_t own_session_id);
// The same for modes whose players have met in a room.
void ReadyRoomBattle(const S2C_ReadyFinishData& ready, int32_t own_session_id);
void ReadyBsyzBattle(const S2C_WinOrDieReadyFinishData& ready, int32_t own_session_id);
void ReadyJskpBattle(const S2C_ZombieReadyFinishData& ready, int32_t own_session_id);
// One room of a raid. Its level was chosen by its phase.
void ReadyRaidBattle(const S2C_RaidReadyFinish& ready, int32_t own_session_id);
void ReadyEndlessBattle(const S2C_EndlessGVEReadyFinishData& ready, int32_t own_session_id);
// And where two sides fight, at the level that was chosen before.
void ReadyPvpBattle(const S2C_PVPReadyFinishData& ready, int32_t own_session_id);

// The level at which such a battle is fought.
template <class Ready>
int32_t BattleLevelOf(const Ready& ready) {
    return ready.battle_level;
}
inline int32_t BattleLevelOf(const S2C_TowerReadyFinishData& ready) {
    return ready.battle_id;
}
int32_t BattleLevelOf(const S2C_RaidReadyFinish& ready);  // 0: there is no such room
// What is different in a duel (GameRandomEventType), for BattleStart. The server's seed picks it for ranked
// ones, and angle_and_demon makes another mode of them.
int32_t RandomEventOf(GameMode mode, int32_t random_seed);
// The same for the server, whose tables have so many.
int32_t RandomEventOf(GameMode mode, int32_t random_seed, int32_t events);

// How a duel of this mode is fought, and at which level, by what the server has drawn.
BattleStart StartOfDuel(GameMode mode, int32_t random_seed, int32_t glow_index, int32_t battle_type);
// As rooms of other modes tell of their players, for recordings.
S2C_ReadyFinishData RoomRecordOf(const S2C_PVPReadyFinishData& ready, int32_t battle_level);

}  // namespace game
