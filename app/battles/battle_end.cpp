#include "app/battles/battle_end.h"

#include <algorithm>

#include "battle/game_state_logic_instance.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_defence_data.h"
#include "battle/modes/wave_maker.h"
#include "battle/statistics/statistics_manager.h"

namespace game {

namespace {

// Friends hold a field together until its enemies have been too many for too long, or until a boss outlives
// his time: see CoopData. Who has left knows why.
std::string_view WhyFieldIsLost(GameMode mode) {
    const BaseGameDataInBattleManager* rules = BaseGameDataInBattleManager::Of(mode);
    if (!rules) return {};
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    const auto own =
        StatisticsManager::Instance().GetPlayerStaisVO(BattleUserDBManager::Instance().current_session_id);
    if (rules->game_over_time() == now) return "SETTLEMENT_LOST_TO_MANY";
    const bool is_late = !rules->EnemiesOutOfTime(now).empty() || (own && own->fail_by_final_boss);
    return is_late ? "SETTLEMENT_LOST_TO_BOSS" : std::string_view();
}

// A lost duel leaves the own crystal when the others were the first to beat the final boss.
std::string_view WhyDuelIsLost(GameMode mode) {
    const BaseGameDataInBattleManager* rules = BaseGameDataInBattleManager::Of(mode);
    const bool is_blue = BattleUserDBManager::Instance().userDB.is_blue_team;
    return rules && rules->BaseOf(is_blue).left > 0 ? BattleEnd::lost_race : std::string_view();
}

}  // namespace

void BattleEnd::TakeStatistics() {
    const StatisticsManager& statistics = StatisticsManager::Instance();
    const GameMode game_mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    wave = statistics.GetCurrentWave();
    // Those who come for points behind the final boss are nobody's to beat, and in no plan.
    if (const WaveMaker* waves = WaveMaker::Of(game_mode); waves && waves->IsInFinalDamageState())
        wave = std::min(wave, static_cast<int32_t>(waves->wave_starts.Get()->size()));
    frames = TimeUtils::GetCurrentTimeIndex();
    if (const auto battle = GameStateLogicInstance::Make(game_mode)) digest = battle->Digest();
    if (exit == ExitGameType::Lose &&
        IsMode(game_mode, ModeFamily::gve | ModeFamily::mgve | ModeFamily::prologue))
        why_lost = WhyFieldIsLost(game_mode);
    if (exit == ExitGameType::Lose && IsMode(game_mode, ModeFamily::versus))
        why_lost = WhyDuelIsLost(game_mode);
    const auto player = statistics.GetPlayerStaisVO(BattleUserDBManager::Instance().current_session_id);
    if (!player) return;
    if (IsMode(game_mode, ModeFamily::pve | ModeFamily::mgve)) boss_damage = player->final_boss_damage;
    for (const auto& [smid, hero] : player->GetHeroInBattleDict()) heroes.push_back(hero);
    std::stable_sort(heroes.begin(), heroes.end(),
                     [](const Hero& a, const Hero& b) { return a->damage > b->damage; });
    all_heroes = player->GetTotalHeroInBattleStaisVO();
}

BattleEnd DefenceEnd(const ExitGameType& exit, const int32_t& hp) {
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    const auto* defence = dynamic_cast<const BaseDefenceData*>(BaseGameDataInBattleManager::Of(mode));
    return {.exit = exit, .hp = hp, .hp_total = defence ? defence->blue_hp_total() : 0};
}

}  // namespace game
