#include "battle/modes/endless/endless_waves.h"

#include <algorithm>

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/endless/endless_skip_waves.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/battle_define.h"
#include "config/constants/battle_notice.h"
#include "config/managers/lookup.h"

namespace game {

namespace {

constexpr int32_t first_extra_enemy = 60;  // frames after its cause
constexpr int32_t extra_interval = 10;     // frames

bool IsNobody(std::string_view enemy_id) {
    return enemy_id.empty() || enemy_id == "empty";
}

}  // namespace

// Buffs may change the waves, and count from their first step on.
void EndlessMakeEnemyManager::InitDoorAndDoMakeEnemy() {
    EVENT_DEFINE::ENDLESS_ENEMY_DEAD.Listen(
        engine::Bind<&EndlessMakeEnemyManager::CheckMakeEnemyByKillEnemyCount>(this));
    DelayFrameManager::Instance().AddAction(
        TimeUtils::GetCurrentTimeIndex() + BATTLE_DEFINE::DELAY_INTI_FRAME_RATE, [this] { DelayInit(); });
}

// The buffs of the first player count for everybody.
void EndlessMakeEnemyManager::DelayInit() {
    BattleConfigManager& config = BattleConfigManager::Instance();
    const std::vector<int32_t>& skips = FieldOf(config.GetBattleConfigVO(), &BattleConfigVO::skip_wave);
    skip_waves_ = {skips.begin(), skips.end()};
    if (const PlayerInGameVO* first = PlayerInGameManager::GetFirstPlayer()) {
        engine::Fixed longer;
        if (first->GetBuffValue(TriggerBuffType::endless_make_enemy_change_interval_time, longer)) {
            config.ResetWaveTimeIndexDict(longer / 100);
        }
        more_enemies_ = first->GetBuffValue(TriggerBuffType::every_wave_make_more_normal_enemy).ToInt();
        waves_for_boss_ = first->GetBuffValue(TriggerBuffType::every_wave_make_more_wave_boss).ToInt();
    }
    PlanNextPart(0, TimeUtils::GetCurrentTimeIndex() + ReadyFrames());
}

// Up to the next choice. Those that were skipped are over.
void EndlessMakeEnemyManager::PlanNextPart(int32_t behind, int32_t first_frame) {
    while (!skip_waves_.empty() && skip_waves_.front() <= behind) skip_waves_.pop_front();
    int32_t last = BattleConfigManager::Instance().GetWavesLength();
    if (!skip_waves_.empty()) {
        last = skip_waves_.front();
        skip_waves_.pop_front();
    }
    ForgetFinalBosses();
    // It may have changed since the part before.
    if (const PlayerInGameVO* first = PlayerInGameManager::GetFirstPlayer())
        StrengthenFinalBosses(first->GetBuffValue(TriggerBuffType::add_final_boss_hp).ToInt());
    Schedule(first_frame, {behind, last});
}

void EndlessMakeEnemyManager::SkipToWave(int32_t wave, const std::string& enemy_id, bool is_skip_wave) {
    MakeSkipWaveEnemy(enemy_id, 1, first_extra_enemy, extra_interval);
    PlanNextPart(wave, TimeUtils::GetCurrentTimeIndex() + (is_skip_wave ? ReadyFrames() : 0));
}

void EndlessMakeEnemyManager::FrameUpdate() {
    if (!HasRows() && !CanScoreModel()) EndlessSkipWaveManager::Instance().UpdateWave(current_wave_);
    ModeWaves::FrameUpdate();
    ReleaseDue(skip_wave_make_enemy_list_);
    ReleaseDue(wave_make_enemy_list_);
}

void EndlessMakeEnemyManager::ReleaseDue(std::list<SkipWaveEnemyMaker>& makers) const {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    makers.remove_if([](const SkipWaveEnemyMaker& maker) { return maker.wave_enemy_index >= maker.count; });
    for (SkipWaveEnemyMaker& maker : makers) {
        if (maker.make_enemy_frame != now) continue;
        const EnemyVO* enemy = BattleConfigManager::Instance().GetEnemyDataByID(maker.enemy_id);
        const tolvi::FixedArray<int32_t> owners =
            maker.session_id == 0 ? Owners() : tolvi::FixedArray<int32_t>(std::vector{maker.session_id});
        for (const int32_t owner : owners) {
            if (enemy) {
                MakeNormalEnemy(
                    {.enemy = *enemy, .owner_session_id = owner, .index = maker.wave_enemy_index});
            }
        }
        maker.make_enemy_frame += maker.interval;
        ++maker.wave_enemy_index;
    }
}

void EndlessMakeEnemyManager::MakeSkipWaveEnemy(const std::string& enemy_id, int32_t count,
                                                int32_t make_enemy_spawn_time, int32_t interval) {
    if (IsNobody(enemy_id)) return;
    skip_wave_make_enemy_list_.push_back(
        {enemy_id, count, interval, TimeUtils::GetCurrentTimeIndex() + make_enemy_spawn_time});
}

void EndlessMakeEnemyManager::MakeWaveEnemy(int32_t session_id, const std::string& enemy_id, int32_t count) {
    if (IsNobody(enemy_id)) return;
    wave_make_enemy_list_.push_back(
        {enemy_id, count, extra_interval, TimeUtils::GetCurrentTimeIndex() + first_extra_enemy, session_id});
    if (BattleUserDBManager::Instance().current_session_id == session_id) {
        ShowLive(EVENT_DEFINE::COMMON_ANI_TIPS(session_id), BattleNotice::enemy_with_gold);
    }
}

// With the first enemy of each wave others may come.
void EndlessMakeEnemyManager::CheckUpdateWave(const WaveSVO& row) {
    constexpr int32_t first = 25, interval = 33;  // frames
    if (row.wave == current_wave_) return;
    current_wave_ = row.wave;
    const BattleConfigManager& config = BattleConfigManager::Instance();
    if (more_enemies_ > 0) {
        MakeSkipWaveEnemy(config.GetNormalEnemyConfigID(row.wave), more_enemies_, first, interval);
    }
    if (waves_for_boss_ > 0 && (row.wave - 1) % waves_for_boss_ == 0) {
        MakeSkipWaveEnemy(config.GetWaveBossConfigID(row.wave), 1, first_extra_enemy, extra_interval);
    }
}

void EndlessMakeEnemyManager::CheckMakeEnemyByKillEnemyCount(int32_t session_id, int32_t) {
    const PlayerInGameVO* killer = PlayerInGameManager::GetPlayer(session_id);
    const int32_t every =
        killer ? killer->GetBuffValue(TriggerBuffType::kill_enemy_count_make_new_enemy).ToInt() : 0;
    const auto statistics = StatisticsManager::Instance().GetPlayerStaisVO(session_id);
    if (every <= 0 || !statistics) return;
    if (statistics->kill_count % every != 0) return;
    MakeWaveEnemy(session_id, BattleConfigManager::Instance().GetWaveBossConfigID(current_wave_), 1);
}

void EndlessMakeEnemyManager::Clear() {
    EVENT_DEFINE::ENDLESS_ENEMY_DEAD.Ignore(
        engine::Bind<&EndlessMakeEnemyManager::CheckMakeEnemyByKillEnemyCount>(this));
    ModeWaves::Clear();
    skip_waves_.clear();
    current_wave_ = 0;
    more_enemies_ = 0;
    waves_for_boss_ = 0;
    skip_wave_make_enemy_list_.clear();
    wave_make_enemy_list_.clear();
}

void EndlessMakeEnemyManager::AddTo(StateDigest& digest) const {
    ModeWaves::AddTo(digest);
    digest.AddList(skip_waves_);
    digest.AddAll(current_wave_, more_enemies_, waves_for_boss_);
    for (const auto* makers : {&skip_wave_make_enemy_list_, &wave_make_enemy_list_}) {
        for (const SkipWaveEnemyMaker& maker : *makers) {
            digest.AddAll(maker.enemy_id, maker.make_enemy_frame, maker.wave_enemy_index, maker.session_id);
        }
    }
}

}  // namespace game

INSTANCE(game::EndlessMakeEnemyManager)
