#include "battle/modes/bsyz/bsyz_data.h"

#include "battle/loop/battle_config_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/statistics/statistics_exports.h"
#include "config/managers/lookup.h"

namespace game {

namespace {

constexpr int32_t most_cracks = 2;  // at two thirds and at one third of its health

}  // namespace

void BSYZGameDataInBattleManager::Init(const BattleStart& start) {
    CoopData::Init(start);
    crystal_.Set(FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::hp));
    EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY.Listen(
        engine::Bind<&BSYZGameDataInBattleManager::PlayerUnderAttack>(this));
}

std::vector<int32_t> BSYZGameDataInBattleManager::HeroesLeftOut() const {
    return {609300, 609400, 609500};
}

int32_t BSYZGameDataInBattleManager::FinalWaveFrames() const {
    return 9000;
}

// One stage a hit, however hard it is.
void BSYZGameDataInBattleManager::PlayerUnderAttack(bool, int32_t attacked_hp) {
    crystal_.TakeDamage(attacked_hp);
    const int32_t next_crack = crystal_.total * (most_cracks - cracks_) / (most_cracks + 1);
    if (cracks_ < most_cracks && crystal_.left <= next_crack) {
        cracks_ += 1;
        EVENT_DEFINE::JSKP_CRYSTAL_DESTROY.Queue(cracks_.Get());
    }
    if (crystal_.HasFallen()) Gameover(IsFinalWave());
}

void BSYZGameDataInBattleManager::Gameover(bool is_blue_win) {
    if (End()) Tell(is_blue_win, QuitType::ENDED);
}

void BSYZGameDataInBattleManager::Tell(bool is_win, QuitType) const {
    const C2S_SendGVEBattleResult common = ResultOf(is_win);
    C2S_WinOrDieBattleResult result{
        .is_win = is_win, .wave_index = common.wave_index, .end_frame = common.end_frame};
    const StatisticsManager& statistics = StatisticsManager::Instance();
    for (const int32_t session_id : statistics.GetPlayerStaisSmids()) {
        const auto player = statistics.GetPlayerStaisVO(session_id);
        result.kill_num[session_id] = player->kill_count;
        result.total_damage += player->final_boss_damage;
    }
    EVENT_DEFINE::BSYZ_BATTLE_RESULT.Raise(result);
}

void BSYZGameDataInBattleManager::Clear() {
    CoopData::Clear();
    EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY.Ignore(
        engine::Bind<&BSYZGameDataInBattleManager::PlayerUnderAttack>(this));
    cracks_ = 0;
}

void BSYZGameDataInBattleManager::AddTo(StateDigest& digest) const {
    CoopData::AddTo(digest);
    digest.AddAll(crystal_.left, cracks_);
}

}  // namespace game

INSTANCE(game::BSYZGameDataInBattleManager)
