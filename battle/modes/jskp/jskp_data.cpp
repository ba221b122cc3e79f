#include "battle/modes/jskp/jskp_data.h"

#include <algorithm>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/players/jskp_players.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/core/log.h"

namespace game {

namespace {

const JSKPBattleConfigManager& Table() {
    return JSKPBattleConfigManager::Instance();
}

// Calls it with each player who has not left.
template <class Call>
void ForEachPlayer(const Call& call) {
    const PlayerInGameManager& players = *PlayerInGameManager::Instance();
    for (const int32_t session_id : players.player_session_ids.GetReadOnlyArray()) {
        if (auto* player = players.GetPlayerInGameVO<JSKPPlayerInGameVO>(session_id)) call(*player);
    }
}

}  // namespace

void JSKPGameDataInBattleManager::Init(const BattleStart& start) {
    CoopData::Init(start);
    const auto cities = static_cast<int32_t>(Table().GetCityHp(battle_level_).size());
    if (cities == 0) engine::LogError("no cities in level ", battle_level_);
    max_phase_ = cities - 1;
    Attack(max_phase_);
    HykesInGameManager::Instance().SetWave(max_phase_);
    ForEachPlayer([this](JSKPPlayerInGameVO& player) { player.UpdateMaxGold(phase_index_); });
    total_morale_ = Table().GetTotalMorale(battle_level_);
    current_morale_ = total_morale_.Get();
    next_reduce_time_index_ = TimeUtils::GetCurrentTimeIndex() + Table().GetReduceInterval(battle_level_);
    morale_trigger_caster_id_ =
        tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_PLAYER);
    EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY.Listen(
        engine::Bind<&JSKPGameDataInBattleManager::PlayerUnderAttack>(this));
}

const JSKPPhaseVO* JSKPGameDataInBattleManager::Phase() const {
    return Table().GetPhaseVO(battle_level_, phase_index_);
}

void JSKPGameDataInBattleManager::Attack(int32_t phase_index) {
    phase_index_ = phase_index;
    city_.Set(ItemAt(Table().GetCityHp(battle_level_), phase_index));
    city_line_ = FieldOf(Phase(), &JSKPPhaseVO::attack_pos);
}

int32_t JSKPGameDataInBattleManager::BlackStoreWave() const {
    const SystemVO* wave =
        SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::JSKP_CAN_REFRESH_SHOP_WAVE);
    return FieldOr(wave, &SystemVO::intvalue, usual_black_store_wave);
}

void JSKPGameDataInBattleManager::OnFrameUpdateCustom(int32_t time_index) {
    if (time_index >= next_reduce_time_index_) {
        next_reduce_time_index_ = time_index + Table().GetReduceInterval(battle_level_);
        current_morale_ -= Table().GetReduceMorale(battle_level_);
    }
    if (current_morale_ < 1 || max_phase_ < 0) return Gameover(false);
    if (city_.HasFallen()) TakeCity();
    if (battle_runing()) CheckMoraleLevel();
}

void JSKPGameDataInBattleManager::TakeCity() {
    const int32_t taken = phase_index_, next = std::max(0, taken - 1);
    ForEachPlayer([&](JSKPPlayerInGameVO& player) {
        AddMorale(player.session_id);
        player.DestroyCityAddGold(taken);
        player.UpdateMaxGold(next);
    });
    EVENT_DEFINE::JSKP_CITY_DESTROY(taken).Queue();
    if (taken == 0) return Gameover(true);
    Attack(next);
    HykesInGameManager::Instance().SetWave(next);
}

// Each player does it once more.
void JSKPGameDataInBattleManager::AddMorale(int32_t session_id) {
    if (phase_index_ < 1) return;
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
    const PopulationShop* row =
        BattleConfigManager::Instance().GetPopulationShopDataByLevel(player->population_level());
    const int32_t more = FieldOf(Phase(), &JSKPPhaseVO::add_morale) + FieldOf(row, &PopulationShop::cost);
    current_morale_ = std::min(current_morale_ + more, total_morale_.Get());
}

int32_t JSKPGameDataInBattleManager::MoraleLevel() const {
    const std::vector<int32_t>& bounds = Table().GetMoraleVO(battle_level_);
    const auto above =
        std::find_if(bounds.begin(), bounds.end(), [this](int32_t bound) { return bound > current_morale_; });
    return static_cast<int32_t>(above - bounds.begin());
}

MonsterMood JSKPGameDataInBattleManager::Mood() const {
    const int32_t level = MoraleLevel();
    if (ItemAt(Table().GetMoraleTrigger(battle_level_), level) == 0) return MonsterMood::Usual;
    return level == 0 ? MonsterMood::Low : MonsterMood::High;
}

void JSKPGameDataInBattleManager::CheckMoraleLevel() {
    const int32_t level = MoraleLevel();
    if (level == current_morale_level_) return;
    current_morale_level_ = level;
    TriggerGameManager::Instance().RemoveSourceDB(morale_trigger_caster_id_);
    const int32_t trigger = ItemAt(Table().GetMoraleTrigger(battle_level_), level);
    if (trigger == 0) return;  // this level has none
    ForEachPlayer([&](JSKPPlayerInGameVO& player) {
        player.trigger_dispatch.AddTriggerRunTime(morale_trigger_caster_id_, player.session_id, trigger);
    });
}

// A player who has outlived the time limit opens all gates.
void JSKPGameDataInBattleManager::OnGameOverTimeReached() {
    Attack(0);
    PlayerUnderAttack(false, city_.left);
}

void JSKPGameDataInBattleManager::Gameover(bool is_blue_win) {
    if (End()) Tell(is_blue_win, QuitType::ENDED);
}

void JSKPGameDataInBattleManager::Tell(bool is_win, QuitType) const {
    C2S_SendGVEBattleResult result = ResultOf(is_win);
    const auto own_player =
        StatisticsManager::Instance().GetPlayerStaisVO(BattleUserDBManager::Instance().current_session_id);
    result.wave_index = max_phase_ - phase_index_ + 1;  // cities, not waves
    result.attack_crystal_health = phase_index_ == 0 ? city_.total - city_.left : 0;
    if (own_player) result.place_monster_num = own_player->place_monster_num;
    EVENT_DEFINE::JSKP_BATTLE_RESULT.Raise(result);
}

void JSKPGameDataInBattleManager::Clear() {
    CoopData::Clear();
    EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY.Ignore(
        engine::Bind<&JSKPGameDataInBattleManager::PlayerUnderAttack>(this));
    city_.Set(0);
    phase_index_ = max_phase_ = 0;
    city_line_ = 0;
    current_morale_ = total_morale_ = 0;
    next_reduce_time_index_ = -1;
    current_morale_level_ = -1;
    morale_trigger_caster_id_ = 0;
}

void JSKPGameDataInBattleManager::AddTo(StateDigest& digest) const {
    CoopData::AddTo(digest);
    digest.AddAll(phase_index_, city_.left, current_morale_, next_reduce_time_index_, current_morale_level_);
}

}  // namespace game

INSTANCE(game::JSKPGameDataInBattleManager)
