#include "battle/modes/endless/endless_data.h"

#include <utility>

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/modes/endless/endless_random_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_exports.h"
#include "config/managers/lookup.h"

namespace game {

namespace {

const BattleConfigVO* Level() {
    return BattleConfigManager::Instance().GetBattleConfigVO();
}

}  // namespace

void EndlessGameDataInBattleManager::Init(const BattleStart& start) {
    CoopData::Init(start);
    crystal_.Set(FieldOf(Level(), &BattleConfigVO::hp));
    InitPet(BattleUserDBManager::Instance().current_session_id, *start.map);
    EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY.Listen(
        engine::Bind<&EndlessGameDataInBattleManager::PlayerUnderAttack>(this));
}

// The buffs of the first player count for everybody.
void EndlessGameDataInBattleManager::OnBuffsKnown() {
    if (const PlayerInGameVO* first = PlayerInGameManager::GetFirstPlayer()) {
        const auto value = [&](TriggerBuffType type) { return first->GetBuffValue(type).ToInt(); };
        ShortenFinalWave(value(TriggerBuffType::reduce_final_boss_kill_limit_time));
        SetChanges({.enemy_limit = value(TriggerBuffType::endless_change_enemy_limit),
                    .time_with_too_many = value(TriggerBuffType::endless_change_game_over_time_index)});
    }
    SetEnemyLimit();
}

bool EndlessGameDataInBattleManager::HasEnd() const {
    return game_mode_ != GameMode::endless_train;
}

void EndlessGameDataInBattleManager::OnFrameUpdateCustom(int32_t time_index) {
    if (HasEnd()) CoopData::OnFrameUpdateCustom(time_index);
}

// Players may have skipped the wave with which the black store opens.
void EndlessGameDataInBattleManager::OnWaveChanged(int32_t wave, int32_t next_start_index) {
    if (wave >= BlackStoreWave()) CoopData::OnWaveChanged(BlackStoreWave(), next_start_index);
}

void EndlessGameDataInBattleManager::OnWaveStart(int32_t wave, int32_t time_index) {
    CoopData::OnWaveStart(wave, time_index);
    EndlessRandomEventsManager::Instance().SetWave(wave);
}

void EndlessGameDataInBattleManager::PlayerUnderAttack(bool, int32_t attacked_hp) {
    crystal_.TakeDamage(attacked_hp);
    EVENT_DEFINE::PVP_BASE_UNDER_ATTACK.Raise(true);
    if (crystal_.HasFallen()) Gameover(false);
}

EndlessGameDataInBattleManager::CrystalPos EndlessGameDataInBattleManager::GetCrystalPos(
    int32_t session_id) const {
    const BattleConfigVO* level = Level();
    const bool is_seated = session_id > 0 && Has(BattleUserDBManager::Instance().userDB.sites, session_id);
    if (!level || !is_seated || !HasCrystal()) return {};
    const std::vector<float>& pos = ItemAt(level->crystal_pos, 0);
    const std::vector<float>& destroyed = ItemAt(level->destroy_crystal_pos, 0);
    return {session_id, true, ItemAt(pos, 0), ItemAt(pos, 1), ItemAt(destroyed, 0), ItemAt(destroyed, 1)};
}

void EndlessGameDataInBattleManager::Tell(bool is_win, QuitType quit) const {
    using namespace StatisticsExports;
    C2S_SendGVEBattleResult common = ResultOf(is_win);
    EVENT_DEFINE::ENDLESS_BATTLE_RESULT.Raise(
        {.is_quit = quit != QuitType::ENDED,
         ._quit_type = quit,
         ._result = {.is_win = common.is_win,
                     .wave_index = common.wave_index,
                     .statistics = std::move(common.statistics),
                     .heroes = std::move(common.heroes),
                     .battle_records = std::move(common.battle_records),
                     .honor_statistics = std::move(common.honor_statistics),
                     .used_items = std::move(common.used_items),
                     .end_frame = common.end_frame,
                     .all_wave_heroes = std::move(common.all_wave_heroes),
                     .alchemy_obtain_infos = OfAll(ExportAlchemyObtainInfosStatistic),
                     .finish_alchemy_infos = OfAll(ExportAlchemyFinishInfosStatistics),
                     .player_battle_hero_map = std::move(common.player_battle_hero_map),
                     .monster_keys = std::move(common.monster_keys)}});
}

void EndlessGameDataInBattleManager::Clear() {
    CoopData::Clear();
    EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY.Ignore(
        engine::Bind<&EndlessGameDataInBattleManager::PlayerUnderAttack>(this));
}

void EndlessGameDataInBattleManager::AddTo(StateDigest& digest) const {
    CoopData::AddTo(digest);
    digest.Add(crystal_.left);
}

}  // namespace game

INSTANCE(game::EndlessGameDataInBattleManager)
