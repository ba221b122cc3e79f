#include "base/string_data.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/pvp_waves.h"
#include "battle/modes/soul_bosses.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/shared_events.h"

namespace game {

void PvpTrainMakeEnemyManager::Init(const BattleStart& start) {
    Clear();
    Start(start);
    EVENT_DEFINE::KILL_ALL_ENEMY.Listen(engine::Bind<&PvpTrainMakeEnemyManager::KillAlllEnemy>(this));
}

void PvpTrainMakeEnemyManager::Clear() {
    EVENT_DEFINE::KILL_ALL_ENEMY.Ignore(engine::Bind<&PvpTrainMakeEnemyManager::KillAlllEnemy>(this));
    DuelWaves::Clear();
}

// The first doors are those of blue.
Refusal PvpTrainMakeEnemyManager::PvpDoMakeEnemy(int32_t session_id, int32_t wave_index) {
    constexpr int32_t first_enemy = 60, boss_joins = 270, boss_calls = 120;  // frames
    constexpr int32_t doors_of_blue = 3;
    if (!PlayerInGameManager::GetPlayer(session_id)) return Refusal::no_such_player;
    const BattleConfigManager& config = BattleConfigManager::Instance();
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    const WaveSVO* first = nullptr;
    for (const WaveSVO& row : config.GetSpawns()) {
        if (row.wave != wave_index + 1) continue;
        if (!first) first = &row;
        const EnemyVO* enemy = config.FindEnemy(row.enemy_id);
        const bool is_soul_boss = enemy && enemy->type == EnemyType::PVP_CHARGE_BOSS_BASE;
        if (is_soul_boss) {
            SoulStateBehaviorData& bosses = SoulStateBehaviorData::Instance();
            bosses.summon_action_frames = {row.spawn_enemy_time};
            bosses.summon_states = {{row.spawn_enemy_time, {now + boss_calls, row.wave}}};
            bosses.to_battle_pos_frames = {now + boss_joins};
        }
        const int32_t behind = is_soul_boss ? 0 : row.spawn_enemy_time - first->spawn_enemy_time;
        AddRowFor(session_id, is_soul_boss || row.door_index < doors_of_blue, row,
                  now + behind + first_enemy);
    }
    if (first) return Refusal::none;
    Show(EVENT_DEFINE::TIPS, tolvi::StringData::Instance().GetString("GVE_WARNING_01"));
    return Refusal::no_such_thing;
}

void PvpTrainMakeEnemyManager::KillAlllEnemy() {
    DropRows();
    challenges().DropGroups();
    EVENT_DEFINE::HIDE_FINAL_BOSS_HP.Queue();
}

int32_t PvpTrainMakeEnemyManager::MakeEnemyOfWave(const WaveSVO&, EnemySpawn spawn) const {
    spawn.player_count = player_count();
    return InstantiateEcsManager::Instance().InstantiatePVPEnemy(spawn);
}

}  // namespace game

INSTANCE(game::PvpTrainMakeEnemyManager)
