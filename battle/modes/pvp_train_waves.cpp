/*
 * Brings enemies into training when they're asked for. A request for a whole wave or a single row
 * becomes rows with a frame in which they're due, handed to AddRowFor for one side. Soul bosses
 * also need a plan of their own in SoulStateBehaviorData, made before their row is added. Init
 * starts listening for the order to drop everything, and Clear stops it.
 */
#include "base/string_data.h"
#include "battle/commands/actor.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/pvp_waves.h"
#include "battle/modes/soul_bosses.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/shared_events.h"

namespace game {

namespace {

// A soul boss calls others at this time of its own, and joins the fight soon after it has come.
void PlanSoulBoss(const WaveSVO& row) {
    constexpr int32_t joins = 270, calls = 120;  // frames
    const EnemyVO* enemy = BattleConfigManager::Instance().FindEnemy(row.enemy_id);
    // Other enemies, and ids that aren't known, leave the plan of an earlier soul boss as it is.
    if (!enemy || enemy->type != EnemyType::PVP_CHARGE_BOSS_BASE) return;
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    SoulStateBehaviorData& bosses = SoulStateBehaviorData::Instance();
    // Each list is replaced, not added to, so only the latest soul boss has a plan. One planned in
    // frame 1000 calls in frame 1120 and joins in frame 1270.
    bosses.summon_action_frames = {row.spawn_enemy_time};
    // The key is the same spawn time as in `summon_action_frames`, which ties the two together.
    bosses.summon_states = {{row.spawn_enemy_time, {now + calls, row.wave}}};
    bosses.to_battle_pos_frames = {now + joins};
}

}  // namespace

void PvpTrainMakeEnemyManager::Init(const BattleStart& start) {
    constexpr int32_t highest_level = 151;  // of challenges
    // Also takes away the listener of an earlier battle before a new one is added below.
    Clear();
    Start(start, highest_level);
    SetPlayerCount(1);
    challenges().HearPurchases();
    InitSouleBoss();
    EVENT_DEFINE::KILL_ALL_ENEMY.Listen(engine::Bind<&PvpTrainMakeEnemyManager::KillAlllEnemy>(this));
}

void PvpTrainMakeEnemyManager::Clear() {
    EVENT_DEFINE::KILL_ALL_ENEMY.Ignore(engine::Bind<&PvpTrainMakeEnemyManager::KillAlllEnemy>(this));
    DuelWaves::Clear();
}

// The first doors are those of blue.
Refusal PvpTrainMakeEnemyManager::PvpDoMakeEnemy(int32_t session_id, int32_t wave_index) {
    constexpr int32_t doors_of_blue = 3;
    if (!PlayerInGameManager::GetPlayer(session_id)) return Refusal::no_such_player;
    const BattleConfigManager& config = BattleConfigManager::Instance();
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    const WaveSVO* first = nullptr;
    for (const WaveSVO& row : config.GetBattleSpawnsConfigVO()) {
        // `wave_index` starts at 0 and the waves of the rows at 1, so index 0 asks for wave 1.
        if (row.wave != wave_index + 1) continue;
        if (!first) first = &row;
        const EnemyVO* enemy = config.FindEnemy(row.enemy_id);
        const bool is_soul_boss = enemy && enemy->type == EnemyType::PVP_CHARGE_BOSS_BASE;
        PlanSoulBoss(row);
        // Rows keep their distance from the first one of the wave: spawn times 300, 330 and 390
        // come 0, 30 and 90 frames after it. A soul boss doesn't wait.
        const int32_t behind = is_soul_boss ? 0 : row.spawn_enemy_time - first->spawn_enemy_time;
        // A soul boss always goes to blue, whatever its door. Of the others, doors 0 to 2 are blue
        // and the rest red.
        AddRowFor(session_id, is_soul_boss || row.door_index < doors_of_blue, row,
                  now + behind + first_enemy);
    }
    // `first` is still null only if no row belongs to this wave, and then the player gets a tip.
    if (first) return Refusal::none;
    Show(EVENT_DEFINE::TIPS, tolvi::StringData::Instance().GetString("GVE_WARNING_01"));
    return Refusal::no_such_thing;
}

// Ignores the row's own spawn time, so the enemy is due `first_enemy` frames from now.
void PvpTrainMakeEnemyManager::PvpTutotialDoMakeEnemy(int32_t session_id, const WaveSVO& wave, bool is_blue) {
    PlanSoulBoss(wave);
    AddRowFor(session_id, is_blue, wave, TimeUtils::GetCurrentTimeIndex() + first_enemy);
}

void PvpTrainMakeEnemyManager::PvpTutotialWaveDoMakeEnemy(int32_t session_id, bool is_blue,
                                                          const WaveSVO& wave, int32_t time_index) {
    // Here the row's spawn time counts, from the frame that the caller gives: 500 with a spawn
    // time of 60 means 560 plus `first_enemy`.
    AddRowFor(session_id, is_blue, wave, time_index + wave.spawn_enemy_time + first_enemy);
}

void PvpTrainMakeEnemyManager::TutotialCommondDoMakeEnemy(int32_t session_id, const WaveSVO& wave) {
    // Rows go to blue if the session is the local one, otherwise to red.
    PvpTutotialDoMakeEnemy(session_id, wave, Actor(session_id).IsLocal());
}

void PvpTrainMakeEnemyManager::TutotialWaveDoMakeEnemy(int32_t session_id, const WaveSVO& wave,
                                                       int32_t time_index) {
    PvpTutotialWaveDoMakeEnemy(session_id, Actor(session_id).IsLocal(), wave, time_index);
}

// The last of the others, or the player himself where nobody else is. The door is always the same.
DuelWaves::Receiver PvpTrainMakeEnemyManager::ReceiverOfBoss(int32_t player_session_id) const {
    Receiver receiver{player_session_id, ShadowDoorAt(1)};
    for (const int32_t other : PlayerInGameManager::Instance()->player_session_ids.GetReadOnlyArray()) {
        if (other != player_session_id) receiver.session_id = other;
    }
    return receiver;
}

// Bound to KILL_ALL_ENEMY between Init and Clear. It drops the rows and the groups of challenges,
// and doesn't touch units itself.
void PvpTrainMakeEnemyManager::KillAlllEnemy() {
    DropRows();
    challenges().DropGroups();
    EVENT_DEFINE::HIDE_FINAL_BOSS_HP.Queue();
}

int32_t PvpTrainMakeEnemyManager::MakeEnemyOfWave(const WaveSVO&, EnemySpawn spawn) const {
    InstantiateEcsManager& units = InstantiateEcsManager::Instance();
    // Nobody can strike a soul boss at its place.
    const bool is_soul_boss = spawn.config->type == EnemyType::PVP_CHARGE_BOSS_BASE;
    return is_soul_boss ? units.InstantiateRandomPVPEnemy(spawn) : units.InstantiatePVPEnemy(spawn);
}

// Challenges are bought as strong as those of a wave, and count as this wave.
void PvpTrainMakeEnemyManager::MakePlayerBossEnemy(const EnemyRelease& release) const {
    DuelWaves::MakePlayerBossEnemy(release);
    // A challenge of level 12 is entered as wave 12, with the current frame.
    StatisticsManager::Instance().UpdateWaveData(release.challenge_level, TimeUtils::GetCurrentTimeIndex());
}

}  // namespace game

INSTANCE(game::PvpTrainMakeEnemyManager)
