#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed.h"
#include "engine/math/fixed_vector.h"
#include "net/messages/battle_records.h"
#include "net/messages/endless_records.h"
#include "net/messages/pvp_records.h"
#include "net/messages/win_or_die_records.h"

namespace game {

enum class ExitGameType : int32_t { Win = 0, Lose = 1, Exit = 2 };

// How a battle has ended, in whatever words its mode tells it.
struct Verdict {
    ExitGameType result = ExitGameType::Exit;
    int32_t hp = 0;    // what is left of the base, where there is one
    int32_t wave = 0;  // where its number is told
};

// A challenge that a player has bought. `level` is 1, 6, 11...
struct SpecialEnemyEventVO {
    int32_t session_id = 0;
    int32_t type = 0;  // 0 gold, 1 alchemy, 2 soul, 3 equipment
    int32_t level = 0;
    int32_t enemy_extra_count = 0;  // for who knows alchemy well
};
using EndlessSpecialEnemyEventVO = SpecialEnemyEventVO;
struct PvpSpecialEnemyEventVO {
    int32_t session_id = 0;
    int32_t type = 0;
    int32_t wave_index = 0;
    bool is_blue = false;
};

// An enemy that died on one side comes again on the other.
struct ShadowEnemyMaker {
    std::string enemy_config_id;
    int32_t owner_smid = 0;        // session id of the player on whose side it died
    int32_t start_make_index = 0;  // frame
    bool is_blue = false;          // the side that it comes to
    engine::BigInt total_hp;
    engine::FixedVec3 dead_pos;
};
// A boss that a player has charged, for the other side.
struct PVPChargingBossMaker {
    std::string enemy_config_id;
    int32_t owner_smid = 0;  // the id that it takes
    int32_t player_session_id = 0;
    int32_t start_make_index = 0;  // frame
    bool is_blue = false;
    engine::BigInt total_hp;
    bool has_prefab = false;
    engine::FixedVec3 start_pos;
    int32_t atk_charge_max = 0;
    int32_t atk_charge_index = 0;
};

// How a battle side by side with others went, and whether the own player has left it.
struct GVE_BATTLE_RESULTVO {
    enum QuitType : int32_t { ENDED = 0, LEFT_TRAINING = 1, LEFT = 2 };

    bool is_quit = false;
    QuitType _quit_type = ENDED;
    C2S_SendGVEBattleResult _result;
};
struct ENDLESS_BATTLE_RESULTVO {
    bool is_quit = false;
    GVE_BATTLE_RESULTVO::QuitType _quit_type = GVE_BATTLE_RESULTVO::ENDED;
    C2S_SendEndlessGVEBattleResult _result;
};

// What one part of a battle tells another before it goes on. Screens hear of a battle by queued events.
namespace EVENT_DEFINE {

EVENT(WAVE_CHANAGED, int32_t)  // the new wave
// A command of an AI player, to be run three frames later.
EVENT(ROBOT_SEND_PLAYER_ACTION, D2D_PlayerActionsVO)

EVENT(MAKE_SP_ENEMY_GROUP, SpecialEnemyEventVO)
// Session id, enemy id, door.
inline constexpr tolvi::Event<int32_t, std::string, int32_t> JSKP_MAKE_SP_ENEMY_GROUP{"MAKE_SP_ENEMY_GROUP"};
EVENT(ENDLESS_MAKE_SP_ENEMY_GROUP, EndlessSpecialEnemyEventVO)
EVENT(PVP_MAKE_SP_ENEMY_GROUP, PvpSpecialEnemyEventVO)
EVENT(PVP_MAKE_SHADOW_CLONE_ENEMY, ShadowEnemyMaker)
EVENT(PVP_MAKE_CHARGING_BOSS, PVPChargingBossMaker)

// Enemy, its limit in frames (below 1: it is gone), session id of its owner.
EVENT(LIMITED_TIME_ENEMY_UPDATE, int32_t, int32_t, int32_t)
EVENT(FINAL_WAVE)  // a final boss has come
// Whether the last final boss has arrived, and what it takes from the base.
EVENT(PLAYER_UNDER_ATTACK_BY_ENEMY, bool, int32_t)
// Where two sides fight: the side that is hit, and what it loses.
EVENT(PVP_PLAYER_UNDER_ATTACK_BY_ENEMY, bool, int32_t)
inline constexpr tolvi::Event<bool> PVP_BASE_UNDER_ATTACK{"PVP_BASIC_UNDER_ATTACK"};  // the side
// Living enemies of the blue and the red side.
EVENT(UPDATE_ENEMY_COUNT, int32_t, int32_t)
EVENT(DROP_EQUIP_BY_HYKES, int32_t, int32_t)  // session id, count
EVENT(KILL_ALL_ENEMY)
EVENT(KILL_ENEMY_BY_SMID, int32_t)
EVENT(HURT_SOLDIER_COUNT, int32_t)           // the hit
EVENT(ENDLESS_ENEMY_DEAD, int32_t, int32_t)  // session id of whoever killed it, its type
EVENT(ENDLESS_HERO_STAR_UP, int32_t)         // session id

// For the statistics. A hit: who (session id << 32 | hero), damage, critical, killed, whose enemy, its type.
EVENT(STATISTICS_ADD_LOG, int64_t, engine::BigInt, bool, bool, int32_t, int32_t)
// The hero or trigger that stuns, and for how many frames.
EVENT(STATISTICS_ADD_DIZZY_BUFF, int32_t, int32_t)
EVENT(STATISTICS_ADD_BOSS, int32_t, int32_t)  // session id, boss
EVENT(STATISTICS_EXTRA_ADD_GOLD, int32_t, engine::Fixed)
EVENT(STATISTICS_RAID_PHASE_2_MISTAKE)

// Enemy, session id of its owner, health, group of doors.
EVENT(ADD_PHASE_3_BOSS, int32_t, int32_t, engine::BigInt, int32_t)
// Enemy, session id of its owner, health.
EVENT(ADD_RANNON_BOSS, int32_t, int32_t, engine::BigInt)
// Enemy, health, session id of its owner, the owner's seat.
EVENT(ADD_PHASE_3_BOSS_CLONE, int32_t, engine::BigInt, int32_t, int32_t)

// Results. What is left of the base comes with them.
EVENT(FORCE_BATTLE_RESULT)
EVENT(TOWER_BATTLE_RESULT, ExitGameType, int32_t)
EVENT(STONE_BATTLE_RESULT, ExitGameType, int32_t)
EVENT(STORY_BATTLE_RESULT, ExitGameType)
EVENT(PVE_BATTLE_RESULT, bool)  // whether it was won
EVENT(SINGLE_PROLOGUE_BATTLE_RESULT, C2S_SendGVEBattleResult)
EVENT(GVE_BATTLE_RESULT, GVE_BATTLE_RESULTVO)
EVENT(ENDLESS_BATTLE_RESULT, ENDLESS_BATTLE_RESULTVO)
EVENT(BSYZ_BATTLE_RESULT, C2S_WinOrDieBattleResult)
EVENT(JSKP_BATTLE_RESULT, C2S_SendGVEBattleResult)
EVENT(PVP_BATTLE_RESULT, C2S_PVPBattleStatistics)

}  // namespace EVENT_DEFINE

}  // namespace game
