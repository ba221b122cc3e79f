#include "battle/modes/base_defence_data.h"

#include "battle/loop/show.h"
#include "battle/players/tower_players.h"
#include "battle/statistics/statistics_manager.h"

namespace game {

namespace {

constexpr int32_t wave_delay = 90;  // frames from the one that is announced to the start

}  // namespace

void BaseDefenceData::Init(const BattleStart& start, int32_t session_id) {
    session_id_ = session_id;
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const auto* player = players ? players->GetPlayerInGameVO<TowerPlayerInGameVO>(session_id) : nullptr;
    if (!player) return;  // nobody defends anything: the battle does not run
    blue_hp_total_ = player->hp;
    current_blue_hp_ = player->hp;
    Start(start.game_mode, start.battle_level, 0, start.season_heroes);
    battle_events::PLAYER_UNDER_ATTACK_BY_ENEMY.Listen(
        engine::Bind<&BaseDefenceData::PlayerUnderAttack>(this));
    Show("INIT_CRYSTAL_HP_BAR");
}

void BaseDefenceData::SetWaveData(int32_t wave, int32_t next_wave_start_index) {
    if (!battle_runing() || wave == current_wave()) return;
    SetCurrentWave(wave);
    QueueWave(wave, next_wave_start_index, wave_delay);
}

void BaseDefenceData::PlayerUnderAttack(bool is_final, int32_t attacked_hp) {
    current_blue_hp_ -= attacked_hp;
    StatisticsManager::Instance().SetPlayerHP(session_id_, true, current_blue_hp_, blue_hp_total_);
    if (current_blue_hp_ < 1) Gameover(false);
    if (is_final) Gameover(true);
}

void BaseDefenceData::OnGameOverTimeReached() {
    PlayerUnderAttack(false, current_blue_hp_);
}

void BaseDefenceData::Gameover(bool is_blue_win) {
    if (!End()) return;
    StatisticsManager& statistics = StatisticsManager::Instance();
    statistics.SetDataWhenBattleResult();
    statistics.SetMVP(BattleUserDBManager::Instance().current_session_id);
    result_.Raise(is_blue_win ? ExitGameType::Win : ExitGameType::Lose, current_blue_hp_);
}

void BaseDefenceData::ForceGameOver() {
    if (End()) result_.Raise(ExitGameType::Exit, 0);
}

void BaseDefenceData::Clear() {
    battle_events::PLAYER_UNDER_ATTACK_BY_ENEMY.Ignore(
        engine::Bind<&BaseDefenceData::PlayerUnderAttack>(this));
    BattleData::Clear();
    session_id_ = -1;
    blue_hp_total_ = 0;
    current_blue_hp_ = 0;
}

void BaseDefenceData::AddTo(StateDigest& digest) const {
    BattleData::AddTo(digest);
    digest.Add(current_blue_hp_);
}

}  // namespace game
