#include <algorithm>
#include <functional>
#include <map>
#include <tuple>
#include <utility>
#include <vector>

#include "config/records/campaign.h"
#include "config/records/mode_campaigns.h"
#include "config/records/tower.h"
#include "engine/core/text.h"
#include "net/messages/account.h"
#include "tools/local_server/battles/battle_counts.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/mail/mailbox.h"
#include "tools/local_server/people.h"
#include "tools/local_server/pvp/ladder.h"
#include "tools/local_server/ranks/best_runs.h"
#include "tools/local_server/system_settings.h"
#include "tools/local_server/tower/tower_ranks.h"

// What places in the rankings bring when a season is over: in one letter for all of them.
namespace game {

namespace {

Goods PrizeOf(const SeasonRankAward& row) {
    return GoodsOf(row.resource_reward, row.item_reward);
}
Goods PrizeOf(const TowerRankRewardVO& row) {
    return GoodsOf(row.resource_rewards, row.item_rewards);
}

// The prize for a place, which counts from 1. A row is for one place or for some, the last one for all who
// have taken part.
template <class Rows>
Goods PrizeFor(const Rows& rows, int32_t place, bool has_taken_part = true, int32_t season = 0) {
    constexpr int32_t for_taking_part = 1001;
    for (const auto& row : rows) {
        if constexpr (requires { row.season; }) {
            if (row.season != season) continue;
        }
        const bool is_his = row.rank == for_taking_part ? has_taken_part
                            : row.type.empty()          ? row.rank == place
                                               : row.type.front() <= place && place <= row.type.back();
        if (is_his) return PrizeOf(row);
    }
    return {};
}

// The ranks of all who have fought in an arena in that season, the best first. It is over, so the ladder of
// who has looked at it since has begun anew.
std::vector<std::pair<S2C_PVPRankLevelInfo, int32_t>> DuellistsOf(const Asked& asked, GameMode mode,
                                                                  int32_t season) {
    std::vector<std::pair<S2C_PVPRankLevelInfo, int32_t>> all;
    for (const Person& person : People())
        all.emplace_back(RankOf(asked.service.For(person.player.id), mode), person.player.id);
    for (const int32_t player : asked.players.Ids()) {
        const Ladder ladder = asked.players.Find(player, ladders[ArenaOf(mode)]);
        if (ladder.season == season) {
            all.emplace_back(ladder.rank, player);
        } else if (const auto* past = ladder.past.Find(season)) {
            all.emplace_back(past->rank_level_info, player);
        }
    }
    std::ranges::stable_sort(all, std::greater(), [](const auto& one) {
        return std::tuple(one.first.rank_level, one.first.rank_star);
    });
    return all;
}

using Prizes = std::map<int32_t, Goods>;  // by player

void AddDuels(const Asked& asked, int32_t season, Prizes& prizes) {
    const ServerTables& tables = asked.service.tables;
    const auto& table = tables.Get<PVPLevelCampaignConfigVO>();
    const int32_t least = FieldOf(Setting(tables, SYSTEMCONFIG_ID::PVP_REWARD_RANK), &SystemVO::intvalue);
    for (const GameMode mode : {GameMode::pvp_1v1_rank, GameMode::pvp_fair}) {
        int32_t place = 0;
        for (const auto& [rank, player] : DuellistsOf(asked, mode, season)) {
            ++place;
            // This server is the only one, so its places are those among all.
            for (const auto* awards : {&table.season_rank_award, &table.season_rank_award_world})
                AddUp(prizes[player], PrizeFor(*awards, place, rank.rank_level >= least, season));
        }
    }
}

void AddLevels(const Asked& asked, Prizes& prizes) {
    const ServerTables& tables = asked.service.tables;
    const auto& table = tables.Get<LevelCampaignConfigVO>();
    for (const int32_t level :
         FieldOf(Setting(tables, SYSTEMCONFIG_ID::GVE_REWARD_LEVELS), &SystemVO::param)) {
        for (const WithWhom company : {WithWhom::Alone, WithWhom::Several}) {
            const auto& awards =
                company == WithWhom::Alone ? table.season_rank_award : table.season_rank_award_more;
            int32_t place = 0;
            for (const S2C_GVERankPlayerInfo& run : RunsOf(asked, GameMode::gve, level, company))
                AddUp(prizes[run.session_id], PrizeFor(awards, ++place));
        }
    }
}

void AddTower(const Asked& asked, Prizes& prizes) {
    const auto& awards = asked.service.tables.Get<TowerConfigVO>().rank_reward;
    int32_t place = 0;
    for (const S2C_TowerRankPlayerInfo& climber :
         TowerRanksFor(asked, all_tower_points).player_rank_info_list)
        AddUp(prizes[climber.session_id], PrizeFor(awards, ++place));
}

// The last season whose places were paid for.
constexpr Common<C2S_IntHolder> paid_season{"paid_season"};

void PaySeason(GameService& service, int32_t now) {
    const Asked asked = service.For(0);
    const int32_t last = asked.players.Find(paid_season).int_value;
    if (last >= now) return;  // if it's later, this clock is wrong
    Prizes prizes;
    if (last != 0) {
        AddDuels(asked, last, prizes);
        AddLevels(asked, prizes);
        AddTower(asked, prizes);
    }
    std::vector<int32_t> paid;
    asked.players.Change([&](Changes& all) {
        if (all.Of(paid_season).int_value >= now) return;  // another server was faster
        all.Of(paid_season).int_value = now;
        for (const auto& [player, prize] : prizes) {
            if (!all.Has(player) || (prize.resources.empty() && prize.items.empty())) continue;
            all.Of(player, mailbox)
                .Put({.mail_id = engine::Concat("season-", last),
                      .title = "SEASON_MAIL_TITLE",
                      .content = "SEASON_MAIL",
                      .resources = prize.resources,
                      .item_rewards = prize.items});
            paid.push_back(player);
        }
    });
    for (const int32_t player : paid) service.Tell(player, NewMail());
}

}  // namespace

namespace server_features {
extern const ServerFeature season_prizes{.tick = [](GameService& service) {
    const int32_t season = PresentSeason(service.tables);
    service.DoOnceIn(season, "pay a season", [&] { PaySeason(service, season); });
}};
}

}  // namespace game
