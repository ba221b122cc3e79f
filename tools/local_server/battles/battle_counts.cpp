#include "tools/local_server/battles/battle_counts.h"

#include <algorithm>

#include "base/serialization/own_records.h"
#include "base/utils.h"
#include "battle/loop/mode_family.h"
#include "config/managers/levels/pvp_seasons.h"
#include "config/records/mode_campaigns.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/people.h"
#include "tools/local_server/pvp/ladder.h"

namespace game {

using Summary = S2C_BattleStatisticsSummary;

RECORD(BattleCounts, gve, endless, duels, fair_duels, others, seasons);

Summary& BattleCounts::Of(const LoggedBattle& battle) {
    const auto mode = static_cast<GameMode>(battle.mode);
    if (mode == GameMode::gve) return gve[battle.level];
    if (mode == GameMode::endless) return endless[battle.level];
    if (mode == GameMode::pvp_fair) return fair_duels;
    return IsMode(mode, ModeFamily::versus) ? duels : others;
}

// The season's counts for this battle. Null if it wasn't fought for a rank.
S2C_PVPSeasonInfo* BattleCounts::SeasonOf(const LoggedBattle& battle, int32_t season) {
    const auto mode = static_cast<GameMode>(battle.mode);
    if (!IsRanked(mode)) return nullptr;
    auto& all = mode == GameMode::pvp_fair ? seasons.fair_season_infos : seasons.season_infos;
    const auto known = std::ranges::find(all, season, &S2C_PVPSeasonInfo::season_id);
    return known == all.end() ? &all.emplace_back(S2C_PVPSeasonInfo{.season_id = season}) : &*known;
}

void BattleCounts::Add(const LoggedBattle& battle, int32_t player, int32_t season) {
    Summary& summary = Of(battle);
    summary.battle_type = battle.mode;
    summary.total_count += 1;
    summary.total_win_count += battle.is_won ? 1 : 0;
    summary.max_wave = std::max(summary.max_wave, battle.wave);
    summary.fight_power = std::max(summary.fight_power, battle.power);
    for (const S2C_BattleRecordDetailPlayer& fighter : battle.fighters) {
        if (fighter.target_session_id != player || fighter.total_gold <= 0) continue;
        engine::BigInt damage;
        for (const D2D_BattleArrayDetail& hero : fighter.details) damage += hero.damage;
        summary.gold_damage_ratio =
            std::max(summary.gold_damage_ratio, damage / engine::BigInt(fighter.total_gold));
    }
    if (S2C_PVPSeasonInfo* info = SeasonOf(battle, season)) {
        info->time = battle.time;
        info->season_total_count += 1;
        info->season_win_count += battle.is_won ? 1 : 0;
    }
}

void BattleCounts::Correct(const LoggedBattle& battle, bool is_won, int32_t season) {
    const int32_t more = is_won ? 1 : -1;
    Of(battle).total_win_count += more;
    if (S2C_PVPSeasonInfo* info = SeasonOf(battle, season)) info->season_win_count += more;
}

int64_t BattleCounts::Wins() const {
    int64_t wins = duels.total_win_count + fair_duels.total_win_count + others.total_win_count;
    for (const Summaries* levels : {&gve, &endless}) {
        for (const auto& [level, summary] : *levels) wins += summary.total_win_count;
    }
    return wins;
}

BattleCounts CountsOf(const Asked& asked, int32_t player) {
    const Person* sample = FindPerson(player);
    if (!sample) return asked.players.Find(player, battle_counts);
    BattleCounts counts;
    const int32_t season = PresentSeason(asked.service.tables);
    const std::vector<LoggedBattle> battles = BattlesOf(asked, player);
    for (int32_t times = 0; times < sample->player.character.level / 2 + 1; ++times) {
        for (const LoggedBattle& battle : battles) counts.Add(battle, player, season);
    }
    return counts;
}

int32_t PresentSeason(const ServerTables& tables) {
    const auto& seasons = tables.Get<PVPLevelCampaignConfigVO>().pvp_season;
    const PvpSeason* season = SeasonAt(seasons, tolvi::Utils::GetCurrentSecond());
    return season ? season->season_id : 1;
}

}  // namespace game
