#include <algorithm>
#include <iterator>
#include <tuple>
#include <utility>

#include "base/utils.h"
#include "config/constants/resources.h"
#include "config/managers/lookup.h"
#include "config/records/mode_campaigns.h"
#include "net/messages/honours.h"
#include "net/messages/pvp.h"
#include "tools/local_server/battles/battle_counts.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/people.h"
#include "tools/local_server/pvp/ladder.h"

namespace game {

RECORD(Ladder, rank, best, points, in_a_row, wins, season, boxes, past);

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

const PVPLevelCampaignConfigVO& Ranks(const Asked& asked) {
    return asked.service.tables.Get<PVPLevelCampaignConfigVO>();
}

S2C_PVPArenaRankInfo InfoOf(const Ladder& ladder) {
    return {.rank_level_info = ladder.rank,
            .season_win_count = ladder.wins,
            .keep_win_count = ladder.in_a_row,
            .season_top_rank_level_info = ladder.best,
            .protect_point = ladder.points};
}

// Begins the present season, with a rank that depends on the last one. Returns whether a season has ended in
// which the player has fought. Only a later one ends it: this clock may have been wrong for a while.
bool BeginSeason(const Asked& asked, Ladder& ladder) {
    const int32_t now = PresentSeason(asked.service.tables);
    if (ladder.season >= now) return false;
    const int32_t before = std::exchange(ladder.season, now);
    if (before == 0) return false;
    const PVPLevelCampaignConfigVO& ranks = Ranks(asked);
    const int32_t level =
        FieldOf(RowAt(ranks.pvp2_rank, ladder.rank.rank_level), &PvpRankV2::next_season_rank);
    auto past = std::move(ladder.past);
    past[before] = InfoOf(ladder);
    ladder = {.rank = {.rank_level = level, .rank_star = level > 0 ? 1 : 0},
              .season = now,
              .past = std::move(past)};
    ladder.best = ladder.rank;
    return true;
}

// Adds a star, or takes one away. Beyond the stars of a rank comes the next one.
void Rise(const PVPLevelCampaignConfigVO& ranks, S2C_PVPRankLevelInfo& rank) {
    const PvpRankV2* row = RowAt(ranks.pvp2_rank, rank.rank_level);
    ++rank.rank_star;
    if (row && row->rank_star > 0 && rank.rank_star > row->rank_star)
        rank = {.rank_level = rank.rank_level + 1, .rank_star = 1};
}
void Fall(const PVPLevelCampaignConfigVO& ranks, S2C_PVPRankLevelInfo& rank) {
    if (rank.rank_level <= ranks.protect_rank) return;
    if (--rank.rank_star > 0) return;
    const int32_t level = rank.rank_level - 1;
    rank = {.rank_level = level, .rank_star = FieldOf(RowAt(ranks.pvp2_rank, level), &PvpRankV2::rank_star)};
}

// The rewards for a new best rank of the season. Each rank is only rewarded once for both arenas.
Goods ForNewBest(const PVPLevelCampaignConfigVO& ranks, Ladder& ladder, std::vector<int32_t>& boxes) {
    Goods goods;
    if (!IsBetter(ladder.rank, ladder.best)) return goods;
    ladder.best = ladder.rank;
    goods.resources = {{.type = Resource::silver, .count = 300}};
    for (const PvpSeasonBoxAward& box : ranks.season_award) {
        if (box.rank_point > ladder.rank.rank_level || Has(boxes, box.id)) continue;
        boxes.push_back(box.id);
        AddUp(goods, GoodsOf(box.resource_reward, box.item_reward));
    }
    return goods;
}

}  // namespace

bool IsBetter(const S2C_PVPRankLevelInfo& rank, const S2C_PVPRankLevelInfo& than) {
    return std::tie(rank.rank_level, rank.rank_star) > std::tie(than.rank_level, than.rank_star);
}

Ladder LadderOf(const Asked& asked, size_t arena) {
    Ladder ladder = asked.players.Find(asked.player, ladders[arena]);
    BeginSeason(asked, ladder);
    return ladder;
}

S2C_PVPRankLevelInfo RankOf(const Asked& asked, GameMode mode) {
    constexpr int32_t levels_of_rank = 8;
    const Person* sample = FindPerson(asked.player);
    if (!sample) return LadderOf(asked, ArenaOf(mode)).rank;
    const int32_t level = sample->player.character.level;
    return {.rank_level = level / levels_of_rank, .rank_star = level % 3 + 1};
}

Messages Climb(const Asked& asked, Changes& all, GameMode mode, bool is_won, S2C_PVPBattleResult& duel) {
    enum Reason : int32_t { victory = 1, victories_in_a_row = 2, defeat = 3 };
    constexpr int32_t for_victory = 12, for_row = 6, for_defeat = 8, least_row = 3;
    const PVPLevelCampaignConfigVO& ranks = Ranks(asked);
    Messages messages;
    Ladder& first = all.Of(asked.player, ladders[0]);
    Ladder& ladder = all.Of(asked.player, ladders[ArenaOf(mode)]);
    // If a season has ended meanwhile, the player gets its rewards when he next opens his rank.
    if (first.season == 0) BeginSeason(asked, first);
    if (ladder.season == 0) BeginSeason(asked, ladder);
    const int32_t full = FieldOf(RowAt(ranks.pvp2_rank, ladder.rank.rank_level), &PvpRankV2::win_max);
    // In the first ranks there's no star to save, so the points are kept.
    const bool can_fall = ladder.rank.rank_level > ranks.protect_rank;
    const bool is_protected = !is_won && can_fall && ladder.points >= full;
    duel.pre_rank_level_info = ladder.rank;
    duel.pre_protect_point = ladder.points;
    ladder.in_a_row = is_won ? ladder.in_a_row + 1 : 0;
    if (is_won) {
        ++ladder.wins;
        duel.protect_point_add_types[victory] = for_victory;
        if (ladder.in_a_row >= least_row) duel.protect_point_add_types[victories_in_a_row] = for_row;
        Rise(ranks, ladder.rank);
    } else if (is_protected) {
        ladder.points = 0;
        duel.protect_point_add_types[defeat] = -full;
    } else {
        duel.protect_point_add_types[defeat] = for_defeat;
        Fall(ranks, ladder.rank);
    }
    for (const auto& [reason, points] : duel.protect_point_add_types)
        ladder.points = std::clamp(ladder.points + points, 0, full);
    const Goods goods = ForNewBest(ranks, ladder, first.boxes);
    if (!goods.resources.empty() || !goods.items.empty()) {
        duel.users_reward = {{.session_id = asked.player,
                              .rank_point_resource = goods.resources,
                              .rank_point_item = goods.items}};
        messages = Players::Give(all.Of(asked.player), goods.resources, goods.items);
    }
    duel.rank_level_info = ladder.rank;
    duel.protect_point = ladder.points;
    duel.keep_win_count = ladder.in_a_row;
    return messages;
}

void TakeBack(Changes& all, int32_t player, GameMode mode, const S2C_PVPBattleResult& duel) {
    Ladder& ladder = all.Of(player, ladders[ArenaOf(mode)]);
    if (ladder.rank != duel.rank_level_info || ladder.points != duel.protect_point) return;
    ladder.rank = duel.pre_rank_level_info;
    ladder.points = duel.pre_protect_point;
}

Said TellRanks(const Asked& asked) {
    const Ladder normal = LadderOf(asked, 0), fair = LadderOf(asked, 1);
    return Say(answer::PVP_GET_RANK_INFO,
               {.normal_rank_info = InfoOf(normal),
                .fair_rank_info = InfoOf(fair),
                .box_drawn_list = normal.boxes,
                .drawn_rank = std::max(normal.best.rank_level, fair.best.rank_level)});
}

namespace {

// The rewards of a season: for the last rank, and for enough victories.
Goods ForSeason(const PVPLevelCampaignConfigVO& ranks, const Ladder& ladder) {
    const tolvi::Rows<ItemRewardConfigVO> no_items;
    Goods goods;
    if (const PvpRank* rank = RowAt(ranks.pvp_rank, ladder.rank.rank_level))
        goods = GoodsOf(rank->season_reward, no_items);
    if (ladder.rank.rank_level >= ranks.pvp_rank_id && ladder.wins >= ranks.season_win_count)
        AddUp(goods, GoodsOf(ranks.skin_reward, no_items));
    return goods;
}

// Sends the ranks. In a new season the player also gets the rewards and the result of the last one.
Messages AnswerRanks(const Asked& asked) {
    const PVPLevelCampaignConfigVO& ranks = Ranks(asked);
    Messages messages = {TellRanks(asked)};
    for (size_t arena = 0; arena < std::size(ladders); ++arena) {
        Ladder present = asked.players.Find(asked.player, ladders[arena]);
        if (!BeginSeason(asked, present)) continue;
        asked.players.Change(asked.player, ladders[arena], [&](Ladder& ladder, Player& player) {
            const Ladder before = ladder;
            if (!BeginSeason(asked, ladder)) return;
            const Goods goods = ForSeason(ranks, before);
            Messages given = Players::Give(player, goods.resources, goods.items);
            std::ranges::move(given, std::back_inserter(messages));
            messages.push_back(Say(answer::SEASON_CHANGE_INFO, {.now_season_id = ladder.season,
                                                                .pre_rank_level_info = before.rank,
                                                                .now_rank_level_info = ladder.rank,
                                                                .arena_type = static_cast<int32_t>(arena)}));
        });
    }
    return messages;
}

constexpr ServerAnswer ladder_answers[] = {On<ask::PVP_GET_RANK_INFO, AnswerRanks>()};
// Some screens show the player's rank before he has opened the screen of duels.
Messages Greet(const Asked& asked) {
    return {TellRanks(asked)};
}

}  // namespace

namespace server_features {
extern const ServerFeature ladder{.answers = ladder_answers, .after_login = Greet};
}

}  // namespace game
