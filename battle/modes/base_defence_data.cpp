/*
 * Runs the modes in which one player defends a base. Init gives the base its hp, and the event of
 * an enemy's attack takes hp away until the battle is lost or the final enemy decides it.
 * Whichever way it ends, End() lets only the first caller go on to Tell, with which each mode
 * raises its own result event.
 */
#include "battle/modes/base_defence_data.h"

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/modes/wave_events.h"
#include "battle/players/tower_players.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/lookup.h"

namespace game {

namespace {

constexpr int32_t wave_delay = 90;  // frames from the one that is announced to the start

}  // namespace

void BaseDefenceData::Init(const BattleStart& start, int32_t session_id) {
    session_id_ = session_id;
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
    if (!player) return;  // nobody defends anything: the battle does not run
    const int32_t hp = HpOfBase(*player);
    blue_hp_total_ = hp;
    current_blue_hp_ = hp;
    // The cards must be there before Start, which sets init_finish_ and so opens GetCardPool to
    // its callers.
    InitCardPool(CardPools::RedCards::AtOnce);
    // The first wave is 0 here because SetWaveData drops a wave equal to the current one: with 1,
    // the announcement of wave 1 would be lost.
    Start(start.game_mode, start.battle_level, 0, start.season_heroes);
    EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY.Listen(
        engine::Bind<&BaseDefenceData::PlayerUnderAttack>(this));
    Show(EVENT_DEFINE::INIT_CRYSTAL_HP_BAR);
}

int32_t BaseDefenceData::HpOfBase(const PlayerInGameVO& player) const {
    const auto* climber = dynamic_cast<const TowerPlayerInGameVO*>(&player);
    return climber ? climber->hp : 0;
}

void BaseDefenceData::SetWaveData(int32_t wave, int32_t next_wave_start_index) {
    if (!battle_runing() || wave == current_wave()) return;
    SetCurrentWave(wave);
    QueueWave(wave, next_wave_start_index, wave_delay);
}

// The loss is checked before the win. If the final enemy takes the last 5 of 5 hp, Gameover(false)
// ends the battle and Gameover(true) then finds it over.
void BaseDefenceData::PlayerUnderAttack(bool is_final, int32_t attacked_hp) {
    current_blue_hp_ -= attacked_hp;
    StatisticsManager::Instance().SetPlayerHP(session_id_, true, current_blue_hp_, blue_hp_total_);
    // A hit may take more than is left, as 3 - 5 = -2, so the test isn't for 0 alone.
    if (current_blue_hp_ < 1) Gameover(false);
    if (is_final) Gameover(true);
}

void BaseDefenceData::OnGameOverTimeReached() {
    // Takes all that is left, so a time limit that runs out is lost in the same way as a base that
    // falls.
    PlayerUnderAttack(false, current_blue_hp_);
}

void BaseDefenceData::Gameover(bool is_blue_win) {
    // Win, loss and exit may follow each other closely; the atomic exchange in End() lets one of
    // them through, so the statistics are closed and the result told once.
    if (!End()) return;
    StatisticsManager& statistics = StatisticsManager::Instance();
    statistics.SetDataWhenBattleResult();
    statistics.SetMVP(BattleUserDBManager::Instance().current_session_id);
    Tell(is_blue_win ? ExitGameType::Win : ExitGameType::Lose, current_blue_hp_);
}

void BaseDefenceData::Clear() {
    EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY.Ignore(
        engine::Bind<&BaseDefenceData::PlayerUnderAttack>(this));
    BaseGameDataInBattleManager::Clear();
    session_id_ = -1;
    blue_hp_total_ = 0;
    current_blue_hp_ = 0;
}

void BaseDefenceData::AddTo(StateDigest& digest) const {
    BaseGameDataInBattleManager::AddTo(digest);
    digest.Add(current_blue_hp_);
}

void TowerGameDataInBattleManager::Tell(ExitGameType result, int32_t hp_left) const {
    EVENT_DEFINE::TOWER_BATTLE_RESULT.Raise(result, hp_left);
}

// Unlike Gameover this leaves the statistics alone, and it reports Exit with 0 hp however much the
// base still has.
void TowerGameDataInBattleManager::ForceGameOver() {
    if (End()) Tell(ExitGameType::Exit, 0);
}

void StoneGameDataInBattleManager::Tell(ExitGameType result, int32_t hp_left) const {
    EVENT_DEFINE::STONE_BATTLE_RESULT.Raise(result, hp_left);
}

void StoneGameDataInBattleManager::ForceGameOver() {
    if (End()) Tell(ExitGameType::Exit, 0);
}

// The hp comes from the level, so the type of the player doesn't matter as it does in the base
// class.
int32_t StoryGameDataInBattleManager::HpOfBase(const PlayerInGameVO&) const {
    return FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::hp);
}

void StoryGameDataInBattleManager::Tell(ExitGameType result, int32_t) const {
    EVENT_DEFINE::STORY_BATTLE_RESULT.Raise(result);
}

// ForceGameOver isn't overridden for this mode: it raises FORCE_BATTLE_RESULT, while this raises
// the story's own result.
void StoryGameDataInBattleManager::ExitGame() {
    if (End()) Tell(ExitGameType::Exit, 0);
}

// The current one may already be the next, which is announced before it starts.
void StoryGameDataInBattleManager::OnWaveStart(int32_t wave, int32_t) {
    EVENT_DEFINE::STORYDIALOGUE_WAVE_CHANAGED.Queue(wave);
}

}  // namespace game

INSTANCE(game::StoneGameDataInBattleManager)
INSTANCE(game::StoryGameDataInBattleManager)
INSTANCE(game::TowerGameDataInBattleManager)
