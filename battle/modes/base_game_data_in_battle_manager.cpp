/*
 * Holds the course of a battle that the modes share. Start opens it, SetWaveData takes the
 * announcements of waves and queues their first frames, and FrameUpdate works through time limits,
 * wave starts and cards before it calls the mode's own hook. The flag battle_runing_ rules it all:
 * End() clears it once, and after that frames and announcements are ignored until the next Start.
 */
#include "battle/modes/base_game_data_in_battle_manager.h"

#include <algorithm>

#include "base/make.h"
#include "battle/combat/heroes/pet_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_start.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/mode_rows.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/lookup.h"

namespace game {

BaseGameDataInBattleManager* BaseGameDataInBattleManager::Of(GameMode game_mode) {
    const BattleParts* mode = FindBattleParts(game_mode);
    return mode ? &mode->data() : nullptr;
}

void BaseGameDataInBattleManager::Start(GameMode game_mode, int32_t battle_level, int32_t first_wave,
                                        const std::vector<int32_t>& season_heroes) {
    game_mode_ = game_mode;
    battle_level_ = battle_level;
    SetCurrentWave(first_wave);
    season_heroes_ = {season_heroes.begin(), season_heroes.end()};
    EVENT_DEFINE::LIMITED_TIME_ENEMY_UPDATE.Listen(
        engine::Bind<&BaseGameDataInBattleManager::LimitedTimeEnemyUpdate>(this));
    // The flags come last, since they tell others that the battle can be used: init_finish_ opens
    // GetCardPool, battle_runing_ opens FrameUpdate and SetWaveData.
    battle_runing_ = true;
    init_finish_ = true;
}

void BaseGameDataInBattleManager::InitCardPool(CardPools::RedCards red_cards,
                                               const std::vector<int32_t>& without, CardPools::Bans bans) {
    if (const PlayerInGameManager* players = PlayerInGameManager::Instance()) {
        cards_.Init(players->player_info_list.GetReadOnlyArray(), red_cards, without, bans);
    }
}

void BaseGameDataInBattleManager::InitPet(int32_t session_id, const BattleMap& map) {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const PlayerPetInGameVO* pet = players ? players->GetPlayerPetInGameVO(session_id) : nullptr;
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    // A player who isn't in `sites` gets the index one past the last seat.
    const auto seat = std::find(sites.begin(), sites.end(), session_id) - sites.begin();
    const PetPosConfigVO* place = RowAt(map.pet_pos, static_cast<int32_t>(seat));
    // A pet is only found through `players`, so this check also covers the use of that pointer
    // below.
    if (!pet || !pet->HasPet() || !place) return;
    const auto made = tolvi::Make<BasicPet>(session_id, pet->pet_id, players->IsBuleTeam(session_id));
    made->pet_pos2d = {place->pos_x, place->pos_z};
    PetManager::Instance().RegisterSM(made);
}

void BaseGameDataInBattleManager::SetCurrentWave(int32_t wave) {
    // WAVE_CHANAGED is raised for real changes alone; Start and Clear may set the wave it already
    // has.
    if (wave == current_wave_) return;
    current_wave_ = wave;
    EVENT_DEFINE::WAVE_CHANAGED.Raise(wave);
}

// The counter may read 1 before the first wave was announced.
void BaseGameDataInBattleManager::SetWaveData(int32_t wave, int32_t next_wave_start_index) {
    if (!battle_runing_ || (wave == current_wave_ && IsFirstWaveKnown())) return;
    SetCurrentWave(wave);
    QueueWave(wave, next_wave_start_index);
    Show(EVENT_DEFINE::ENEMY_COMMING, wave, next_wave_start_index);
    OnWaveChanged(wave, next_wave_start_index);
}

void BaseGameDataInBattleManager::QueueWave(int32_t wave, int32_t announced_frame, int32_t delay) {
    // CheckWaveStart looks at the front alone, so waves must be queued in the order of their
    // frames.
    next_wave_start_index_.push_back(announced_frame + delay);
    // The delay isn't part of this one: wave 1 announced for frame 1000 with a delay of 90 starts
    // in 1090, but FirstWaveAt gives 1000.
    if (wave == 1 && !IsFirstWaveKnown()) first_wave_start_index_ = announced_frame;
}

void BaseGameDataInBattleManager::FrameUpdate() {
    if (!battle_runing_) return;
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    // Frame 0 means that no frame has run yet, so no limit can end and no wave can start.
    if (now != 0) {
        // Several limits may end in the same frame; the hook is called once for all of them.
        if (std::count(game_over_time_list_.begin(), game_over_time_list_.end(), now) > 0)
            OnGameOverTimeReached();
        CheckWaveStart(now);
    }
    cards_.FrameUpdate(current_wave_);
    OnFrameUpdateCustom(now);
}

// Waves that were announced for the same frame start together, as the last of them.
void BaseGameDataInBattleManager::CheckWaveStart(int32_t time_index) {
    if (next_wave_start_index_.empty() || next_wave_start_index_.front() != time_index) return;
    // With 500, 500 and 800 queued, frame 500 removes both of the first two and starts one wave,
    // and 800 stays.
    while (!next_wave_start_index_.empty() && next_wave_start_index_.front() <= time_index) {
        next_wave_start_index_.pop_front();
    }
    const int32_t wave = current_wave_;
    StatisticsManager::Instance().UpdateWaveData(wave, time_index);
    // This hook and UpdateNewWave both draw numbers, so their order is part of how the battle
    // turns out.
    BeforePlayersStartWave(wave);
    Show(EVENT_DEFINE::ENEMY_ICON_CHANGE, wave);
    if (PlayerInGameManager* players = PlayerInGameManager::Instance()) players->UpdateNewWave(wave);
    OnWaveStart(wave, time_index);
}

void BaseGameDataInBattleManager::LimitedTimeEnemyUpdate(int32_t smid, int32_t frames, int32_t) {
    // A positive count means that the enemy has come: 900 frames given in frame 1000 end in 1900.
    // Otherwise it has gone and its limit is taken back.
    if (frames >= 1) {
        const int32_t end = TimeUtils::GetCurrentTimeIndex() + frames;
        limited_time_enemy_dict_[smid] = end;
        game_over_time_list_.push_back(end);
        return;
    }
    const auto enemy = limited_time_enemy_dict_.extract(smid);
    // An enemy without a limit, or one already reported as gone, has nothing to take back.
    if (!enemy) return;
    const auto end = std::find(game_over_time_list_.begin(), game_over_time_list_.end(), enemy.mapped());
    // Only one entry goes, as another enemy may have its limit in the same frame.
    if (end != game_over_time_list_.end()) game_over_time_list_.erase(end);
    // The hp display is hidden only when the last enemy with a limit has gone.
    if (limited_time_enemy_dict_.empty() && !IsMode(game_mode_, ModeFamily::versus) &&
        !BattleSyncFrameManager::Instance().IsChaseFrame()) {
        Show(EVENT_DEFINE::HIDE_FINAL_BOSS_HP);
    }
}

std::vector<int32_t> BaseGameDataInBattleManager::EnemiesOutOfTime(int32_t frame) const {
    std::vector<int32_t> enemies;
    // The map is sorted by smid, so the result has the same order in every run.
    for (const auto& [smid, end] : limited_time_enemy_dict_) {
        if (end == frame) enemies.push_back(smid);
    }
    return enemies;
}

void BaseGameDataInBattleManager::ForceGameOver() {
    if (End()) EVENT_DEFINE::FORCE_BATTLE_RESULT.Raise();
}

void BaseGameDataInBattleManager::Clear() {
    // The flags go first: from here on FrameUpdate returns at once and GetCardPool gives an empty
    // result, while the rest is emptied.
    battle_runing_ = false;
    init_finish_ = false;
    EVENT_DEFINE::LIMITED_TIME_ENEMY_UPDATE.Ignore(
        engine::Bind<&BaseGameDataInBattleManager::LimitedTimeEnemyUpdate>(this));
    limited_time_enemy_dict_.clear();
    game_over_time_list_.clear();
    cards_.Clear();
    season_heroes_.clear();
    next_wave_start_index_.clear();
    first_wave_start_index_ = 0;
    // This may raise WAVE_CHANAGED, so it comes last, when listeners find the old battle's waves
    // and cards gone.
    SetCurrentWave(1);
}

void BaseGameDataInBattleManager::AddTo(StateDigest& digest) const {
    digest.AddAll(current_wave_, battle_runing_.load(), first_wave_start_index_);
    // Each list also adds its length, so {500} and {900} give a different digest from {500, 900}
    // and an empty list.
    digest.AddList(next_wave_start_index_);
    digest.AddList(game_over_time_list_);
    cards_.AddTo(digest);
}

}  // namespace game
