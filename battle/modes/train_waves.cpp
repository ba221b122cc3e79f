#include "battle/modes/train_waves.h"

#include <algorithm>

#include "base/string_data.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_game_event_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/units/unit_records.h"
#include "config/constants/battle_notice.h"
#include "config/constants/shared_events.h"
#include "config/managers/lookup.h"

namespace game {

void CalledWaves::Init(const BattleStart& start) {
    Clear();
    WaveCore::Init(start);
    EVENT_DEFINE::KILL_ALL_ENEMY.Listen(engine::Bind<&CalledWaves::KillAlllEnemy>(this));
}

void CalledWaves::Clear() {
    EVENT_DEFINE::KILL_ALL_ENEMY.Ignore(engine::Bind<&CalledWaves::KillAlllEnemy>(this));
    WaveCore::Clear();
}

void CalledWaves::KillAlllEnemy() {
    DropRows();
    EVENT_DEFINE::HIDE_FINAL_BOSS_HP.Queue();
}

void CalledWaves::ShowRelease(const WaveSVO& row, const EnemyVO& enemy, bool, int32_t) const {
    StatisticsManager::Instance().UpdateWaveData(row.wave, TimeUtils::GetCurrentTimeIndex());
    if (enemy.type != EnemyType::FINAL_BOSS_1 && enemy.type != EnemyType::FINAL_BOSS_2) return;
    ShowFinalBosses(1);
    ShowLive(EVENT_DEFINE::COMMON_ANI_TIPS(BattleUserDBManager::Instance().current_session_id.Get()),
             BattleNotice::first_enemies);
}

void TrainMakeEnemyManager::Init(const BattleStart& start) {
    Clear();
    start_ = start;
    CalledWaves::Init(start);
    SetPlayerCount(make_count_);
    for (const WaveSVO& row : BattleConfigManager::Instance().GetBattleSpawnsConfigVO()) {
        waves_vo_dict_[row.wave].push_back(row);
    }
}

void TrainMakeEnemyManager::Clear() {
    CalledWaves::Clear();
    waves_vo_dict_.clear();
    make_count_ = 1;
}

void TrainMakeEnemyManager::ChangeLevel(int32_t battle_level, const BattleSpawnsConfigVO& waves) {
    BattleStart start = start_;
    start.battle_level = battle_level;
    BattleUserDBManager::Instance().userDB.battle_level = battle_level;
    BattleConfigManager& config = BattleConfigManager::Instance();
    config.SetBattle(start.game_mode, battle_level);
    config.AddConfigData(waves);
    Init(start);
    BattleGameEventManager::Instance().Clear();
    BattleGameEventManager::Instance().Init(start.game_mode);
}

const std::vector<WaveSVO>& TrainMakeEnemyManager::GetWavesVOByWaveIndex(int32_t wave_index) const {
    static const std::vector<WaveSVO> none;
    const auto wave = waves_vo_dict_.find(wave_index + 1);
    return wave == waves_vo_dict_.end() ? none : wave->second;
}

Refusal TrainMakeEnemyManager::DoMakeEnemy(int32_t wave_index) {
    const std::vector<WaveSVO>& rows = GetWavesVOByWaveIndex(wave_index);
    if (rows.empty()) {
        Show(EVENT_DEFINE::TIPS, tolvi::StringData::Instance().GetString("GVE_WARNING_01"));
        return Refusal::no_such_thing;
    }
    ForgetFinalBosses();
    BattleGameEventManager::Instance().SetWave(wave_index);
    const int32_t start = TimeUtils::GetCurrentTimeIndex() + first_enemy;
    for (const WaveSVO& row : rows) AddRow(row, start + row.spawn_enemy_time);
    return Refusal::none;
}

void TrainMakeEnemyManager::DoMakeAllEnemy() {
    BattleGameEventManager::Instance().SetWave(0);
    Schedule(TimeUtils::GetCurrentTimeIndex(), {});
}

void TrainMakeEnemyManager::OnAnnounced(const WaveSVO& row, int32_t first_frame) {
    BaseGameDataInBattleManager* rules =
        start_.game_mode == GameMode::train ? BaseGameDataInBattleManager::Of(start_.game_mode) : nullptr;
    if (rules) rules->SetWaveData(row.wave, first_frame);
}

// An empty seat has no door.
tolvi::FixedArray<int32_t> TrainMakeEnemyManager::Owners() const {
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    std::vector<int32_t> owners;
    for (int32_t seat = 0; seat < make_count_; ++seat) {
        if (ItemAt(sites, seat) > 0) owners.push_back(ItemAt(sites, seat));
    }
    return tolvi::FixedArray<int32_t>(std::move(owners));
}

void TrainMakeEnemyManager::ShowRelease(const WaveSVO& row, const EnemyVO& enemy, bool is_first,
                                        int32_t count) const {
    CalledWaves::ShowRelease(row, enemy, is_first, count);
    EVENT_DEFINE::ENEMY_ICON_CHANGE.Queue(row.wave);
}

}  // namespace game

INSTANCE(game::TrainMakeEnemyManager)
