#pragma once

#include <cstdint>
#include <string_view>

#include "base/game_event_manager.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed.h"
#include "net/messages/battle.h"

namespace game {

// An event of a battle with its arguments: whoever raises or hears it with others does not compile.
//
//     battle_events::WAVE_CHANAGED.Listen(Bind<&TowerMakeEnemyManager::OnWave>(this));
//     battle_events::WAVE_CHANAGED.Raise(3);
template <class... Arguments>
struct BattleEvent {
    std::string_view name;

    using Handler = engine::Callback<void(Arguments...)>;

    void Listen(const Handler& handler) const {
        tolvi::GameEventManager::Instance().RegisterEvent(name, handler);
    }
    void Ignore(const Handler& handler) const {
        tolvi::GameEventManager::Instance().UnRegisterEvent(name, handler);
    }
    // At once, on this thread: the battle goes on when all have heard it.
    void Raise(const Arguments&... arguments) const {
        tolvi::GameEventManager::Instance().DispatchEvent(name, arguments...);
    }
    // For the screens, in the next frame of the main thread.
    void Queue(const Arguments&... arguments) const {
        tolvi::GameEventManager::Instance().DispatchEventASync(name, arguments...);
    }
};

enum class ExitGameType : int32_t { Win = 0, Lose = 1, Exit = 2 };

// A challenge that a player has bought. `level` is 1, 6, 11...
struct SpecialEnemyEventVO {
    int32_t session_id = 0;
    int32_t type = 0;  // 0 gold, 1 alchemy, 2 soul, 3 equipment
    int32_t level = 0;
};
struct MGVESpecialEnemyEventVO {
    int32_t session_id = 0;
    int32_t type = 0;
    int32_t level = 0;
};
struct EndlessSpecialEnemyEventVO {
    int32_t session_id = 0;
    int32_t type = 0;
    int32_t level = 0;
    int32_t enemy_extra_count = 0;
};
struct PvpSpecialEnemyEventVO {
    int32_t session_id = 0;
    int32_t type = 0;
    int32_t wave_index = 0;
    bool is_blue = false;
};

// What one part of a battle tells another before it goes on. Screens hear of a battle by queued events.
namespace battle_events {

inline constexpr BattleEvent<int32_t> WAVE_CHANAGED{"WAVE_CHANAGED"};  // the new wave
inline constexpr BattleEvent<int32_t> STORYDIALOGUE_WAVE_CHANAGED{
    "STORYDIALOGUE_WAVE_CHANAGED"};  // the wave that begins
// A command of an AI player, to be run three frames later.
inline constexpr BattleEvent<D2D_PlayerActionsVO> ROBOT_SEND_PLAYER_ACTION{"ROBOT_SEND_PLAYER_ACTION"};

inline constexpr BattleEvent<SpecialEnemyEventVO> MAKE_SP_ENEMY_GROUP{"MAKE_SP_ENEMY_GROUP"};
inline constexpr BattleEvent<MGVESpecialEnemyEventVO> MGVE_MAKE_SP_ENEMY_GROUP{"MAKE_SP_ENEMY_GROUP"};
// Session id, enemy id, door.
inline constexpr BattleEvent<int32_t, std::string, int32_t> JSKP_MAKE_SP_ENEMY_GROUP{"MAKE_SP_ENEMY_GROUP"};
inline constexpr BattleEvent<EndlessSpecialEnemyEventVO> ENDLESS_MAKE_SP_ENEMY_GROUP{
    "ENDLESS_MAKE_SP_ENEMY_GROUP"};
inline constexpr BattleEvent<PvpSpecialEnemyEventVO> PVP_MAKE_SP_ENEMY_GROUP{"PVP_MAKE_SP_ENEMY_GROUP"};

// Enemy, its limit in frames (below 1: it is gone), session id of its owner.
inline constexpr BattleEvent<int32_t, int32_t, int32_t> LIMITED_TIME_ENEMY_UPDATE{
    "LIMITED_TIME_ENEMY_UPDATE"};
// Whether the last final boss has arrived, and what it takes from the base.
inline constexpr BattleEvent<bool, int32_t> PLAYER_UNDER_ATTACK_BY_ENEMY{"PLAYER_UNDER_ATTACK_BY_ENEMY"};
// Living enemies of the blue and the red side.
inline constexpr BattleEvent<int32_t, int32_t> UPDATE_ENEMY_COUNT{"UPDATE_ENEMY_COUNT"};
inline constexpr BattleEvent<int32_t, int32_t> DROP_EQUIP_BY_HYKES{
    "DROP_EQUIP_BY_HYKES"};  // session id, count
inline constexpr BattleEvent<> KILL_ALL_ENEMY{"KILL_ALL_ENEMY"};

// For the statistics. A hit: who (session id << 32 | hero), damage, critical, killed, whose enemy, its type.
inline constexpr BattleEvent<int64_t, engine::BigInt, bool, bool, int32_t, int32_t> STATISTICS_ADD_LOG{
    "STATISTICS_ADD_LOG"};
// The hero or trigger that stuns, and for how many frames.
inline constexpr BattleEvent<int32_t, int32_t> STATISTICS_ADD_DIZZY_BUFF{"STATISTICS_ADD_DIZZY_BUFF"};
inline constexpr BattleEvent<int32_t, int32_t> STATISTICS_ADD_BOSS{
    "STATISTICS_ADD_BOSS"};  // session id, boss
inline constexpr BattleEvent<int32_t, engine::Fixed> STATISTICS_EXTRA_ADD_GOLD{"STATISTICS_EXTRA_ADD_GOLD"};
inline constexpr BattleEvent<> STATISTICS_RAID_PHASE_2_MISTAKE{"STATISTICS_RAID_PHASE_2_MISTAKE"};

// Enemy, session id of its owner, health, group of doors.
inline constexpr BattleEvent<int32_t, int32_t, engine::BigInt, int32_t> ADD_PHASE_3_BOSS{"ADD_PHASE_3_BOSS"};
// Enemy, session id of its owner, health.
inline constexpr BattleEvent<int32_t, int32_t, engine::BigInt> ADD_RANNON_BOSS{"ADD_RANNON_BOSS"};
// Enemy, health, session id of its owner, the owner's seat.
inline constexpr BattleEvent<int32_t, engine::BigInt, int32_t, int32_t> ADD_PHASE_3_BOSS_CLONE{
    "ADD_PHASE_3_BOSS_CLONE"};

// Results. What is left of the base comes with them.
inline constexpr BattleEvent<> FORCE_BATTLE_RESULT{"FORCE_BATTLE_RESULT"};
inline constexpr BattleEvent<ExitGameType, int32_t> TOWER_BATTLE_RESULT{"TOWER_BATTLE_RESULT"};
inline constexpr BattleEvent<ExitGameType, int32_t> STONE_BATTLE_RESULT{"STONE_BATTLE_RESULT"};
inline constexpr BattleEvent<ExitGameType> STORY_BATTLE_RESULT{"STORY_BATTLE_RESULT"};
inline constexpr BattleEvent<bool> PVE_BATTLE_RESULT{"PVE_BATTLE_RESULT"};  // whether it was won
inline constexpr BattleEvent<C2S_SendGVEBattleResult> SINGLE_PROLOGUE_BATTLE_RESULT{
    "SINGLE_PROLOGUE_BATTLE_RESULT"};

}  // namespace battle_events

}  // namespace game
