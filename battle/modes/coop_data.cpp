#include "battle/modes/coop_data.h"

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/wave_maker.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_exports.h"
#include "config/constants/battle_define.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lobby/system_config_manager.h"

namespace game {

namespace {

constexpr int32_t usual_enemy_limit = 50;
constexpr int32_t time_with_too_many = 900;  // frames

// The heroes with whom the players end the battle.
D2D_BattleEndUsingHeroes HeroesOf(const PlayerInGameVO& player) {
    D2D_BattleEndUsingHeroes heroes;
    for (const int32_t smid : player.heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (hero) heroes.heroes.push_back({.hero_id = hero->skin_id, .star = hero->star});
    }
    return heroes;
}

}  // namespace

void CoopData::Init(const BattleStart& start) {
    if (IsTraining(start.game_mode)) {
        Cards().InitWithAll(BattleUserDBManager::Instance().current_session_id);
    } else {
        InitCardPool(CardPools::RedCards::ByTask, HeroesLeftOut());
    }
    final_wave_time_left_ = FinalWaveFrames();
    EVENT_DEFINE::FINAL_WAVE.Listen(engine::Bind<&CoopData::FinalWave>(this));
    Start(start.game_mode, start.battle_level, 1, start.season_heroes);
    // Buffs may change the limit, and count from their first step on.
    DelayFrameManager::Instance().AddAction(
        TimeUtils::GetCurrentTimeIndex() + BATTLE_DEFINE::DELAY_INTI_FRAME_RATE, [this] { OnBuffsKnown(); });
    if (IsTraining(start.game_mode)) OpenBlackStore();
}

int32_t CoopData::FinalWaveFrames() const {
    const BattleConfigVO* level = BattleConfigManager::Instance().GetBattleConfigVO();
    return FieldOf(level, &BattleConfigVO::final_wave_time) * BATTLE_DEFINE::FRAME_RATE;
}

int32_t EnemyLimitWith(const PlayerInGameManager& players, int32_t each) {
    int32_t limit = 0;
    for (const auto& info : players.player_info_list.GetReadOnlyArray()) {
        limit += each;
        const PlayerInGameVO* player = players.GetPlayerInGameVO(info->session_id);
        if (!player) continue;
        limit += player->GetGuildSkillLevelEffect("guild_skill_4").ToInt();
        limit += player->GetVipPrivilegeValue(VIP_PRIVILEGE_TYPE::ENEMY_LIMIT).value_or(0).ToInt();
        limit += player->GetBuffValue(TriggerBuffType::add_enemy_limit).ToInt();
    }
    return limit;
}

void CoopData::SetEnemyLimit() {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const int32_t of_level = EnemyLimitOfLevel();
    if (players)
        enemy_limit_ =
            EnemyLimitWith(*players, of_level == 0 ? usual_enemy_limit : of_level) + changes_.enemy_limit;
}

void CoopData::OnWaveChanged(int32_t wave, int32_t) {
    if (wave == BlackStoreWave()) OpenBlackStore();
}

void CoopData::OpenBlackStore() const {
    PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players || players->black_store.IsOpen()) return;
    players->black_store.Open(game_mode_);
    players->RefreshPopulationData();
}

void CoopData::OnWaveStart(int32_t wave, int32_t) {
    HykesInGameManager::Instance().SetWave(wave);
}

void CoopData::UpdateFinalWave() {
    if (!is_final_wave_) return;
    final_wave_time_left_ -= 1;
    final_wave_end_ = TimeUtils::GetCurrentTimeIndex() + final_wave_time_left_;
    if (final_wave_time_left_ > 0) return;
    // The result tells of it, so it comes first.
    if (CanBeLost()) {
        StatisticsManager::Instance().FailByFinalBoss(BattleUserDBManager::Instance().current_session_id);
    }
    Gameover(false);
}

void CoopData::OnFrameUpdateCustom(int32_t time_index) {
    UpdateFinalWave();
    if (GVESoldierSystem::Instance().AliveEnemyCount(true) <= enemy_limit_) {
        game_over_time_ = -1;
        return;
    }
    StatisticsManager::Instance().SetNeverReachedMonsterNumLimit(
        BattleUserDBManager::Instance().current_session_id);
    if (game_over_time_ == -1) {
        game_over_time_ = time_index + time_with_too_many + changes_.time_with_too_many;
    } else if (game_over_time_ == time_index) {
        Gameover(false);
    }
}

int32_t CoopData::BlackStoreWave() const {
    const SystemVO* wave =
        SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::CAN_REFRESH_SHOP_WAVE);
    return FieldOr(wave, &SystemVO::intvalue, usual_black_store_wave);
}

bool CoopData::CanBeLost() const {
    const WaveMaker* waves = WaveMaker::Of(game_mode_);
    return !waves || !waves->IsInFinalDamageState();
}

void CoopData::Gameover(bool is_blue_win) {
    if (!is_blue_win && !CanBeLost()) return;
    if (End()) Tell(is_blue_win, QuitType::ENDED);
}

void CoopData::QuitGame() {
    if (End()) Tell(!HasEnd(), HasEnd() ? QuitType::LEFT : QuitType::LEFT_TRAINING);
}

void CoopData::Tell(bool is_win, QuitType quit) const {
    EVENT_DEFINE::GVE_BATTLE_RESULT.Raise(
        {.is_quit = quit != QuitType::ENDED, ._quit_type = quit, ._result = ResultOf(is_win)});
}

C2S_SendGVEBattleResult CoopData::ResultOf(bool is_win) const {
    StatisticsManager& statistics = StatisticsManager::Instance();
    statistics.SetDataWhenBattleResult();
    statistics.SetMVP(BattleUserDBManager::Instance().current_session_id);
    C2S_SendGVEBattleResult result;
    result.is_win = is_win;
    result.wave_index = is_win ? current_wave() : current_wave() - 1;
    result.end_frame = TimeUtils::GetCurrentTimeIndex();
    StatisticsExports::AddTo(result, game_mode_, battle_level_);
    const PlayerInGameManager& players = *PlayerInGameManager::Instance();
    for (const int32_t session_id : players.player_session_ids.GetReadOnlyArray()) {
        if (const PlayerInGameVO* player = players.GetPlayerInGameVO(session_id)) {
            result.heroes[session_id] = HeroesOf(*player);
        }
    }
    return result;
}

void CoopData::Clear() {
    BaseGameDataInBattleManager::Clear();
    EVENT_DEFINE::FINAL_WAVE.Ignore(engine::Bind<&CoopData::FinalWave>(this));
    is_final_wave_ = false;
    final_wave_time_left_ = 0;
    enemy_limit_ = 0;
    game_over_time_ = -1;
    changes_ = {};
}

void CoopData::AddTo(StateDigest& digest) const {
    BaseGameDataInBattleManager::AddTo(digest);
    digest.AddAll(enemy_limit_, game_over_time_, is_final_wave_, final_wave_time_left_);
}

int32_t SinglePrologueGameDataInBattleManager::EnemyLimitOfLevel() const {
    return FieldOf(SinglePrologueLevelCampaignConfigManager::Instance().GetLevelInfo(battle_level_),
                   &PrologueLevelInfo::enemy_limit);
}

void SinglePrologueGameDataInBattleManager::Tell(bool is_win, QuitType) const {
    EVENT_DEFINE::SINGLE_PROLOGUE_BATTLE_RESULT.Raise(ResultOf(is_win));
}

}  // namespace game

INSTANCE(game::SinglePrologueGameDataInBattleManager)
INSTANCE(game::MGveGameDataInBattleManager)
