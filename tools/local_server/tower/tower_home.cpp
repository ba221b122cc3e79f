/*
 * Keeps what outlives a single climb: the score, the coins, the open difficulties and the rewards
 * already taken. The constructor first brings the saved record up to the present season, so the
 * other methods can rely on it. Settle turns the counts of an ended climb into score and coins;
 * TakeScoreReward only compares the score, while Exchange spends the coins. What the player
 * receives goes through Players::Give, and its messages wait in the public field until the caller
 * takes them.
 */
#include "tools/local_server/tower/tower_home.h"

#include <algorithm>
#include <utility>

#include "base/utils.h"
#include "config/managers/lookup.h"
#include "tools/local_server/battles/battle_counts.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/server_tables.h"

namespace game {

namespace {

// What the score of a climb counts, as clients number it.
enum Project { floors = 1, battles = 2, hard_battles = 3, collections = 4, hp_left = 5 };

constexpr int32_t score_of_a_coin = 5;

}  // namespace

TowerHome::TowerHome(TowerRecord& record, Player& player, const ServerTables& tables)
    : record_(record), home_(record.home), player_(player), table_(tables.Get<TowerConfigVO>()) {
    // The shop is full again in each season.
    const int32_t season = PresentSeason(tables);
    // Only a later season clears the counts. The line below then stores it, so the next
    // construction in the same season keeps them.
    if (record.season < season) home_.bought_goods_id_to_times = {};
    record.season = std::max(record.season, season);
    // Adds the difficulties that are open from the start.
    for (const auto& [id, difficulty] : table_.difficulty_info) {
        // This runs at each construction; the IsOpen test keeps ids from being added twice.
        if (difficulty.unlock_condition.empty() && !IsOpen(id)) home_.unlock_difficultys.push_back(id);
    }
}

bool TowerHome::IsOpen(int32_t difficulty) const {
    return Has(home_.unlock_difficultys, difficulty);
}

int32_t TowerHome::ChangeOfWeek() const {
    const std::vector<int32_t>& changes = table_.rotate_buff.Keys();
    // The changes take turns by the week: with 3 keys, week 7 gives index 1, and week 10 gives it
    // again.
    return changes.empty() ? 0 : changes[static_cast<size_t>(Calendar::ThisWeek()) % changes.size()];
}

Played<S2C_TowerChallengeInfo> TowerHome::Tell() {
    home_.has_single_progress = record_.is_climbing;
    home_.rotate_buff_id = ChangeOfWeek();
    return home_;
}

Played<S2C_IntArrHolder> TowerHome::TakeScoreReward(const C2S_IntHolder& wanted) {
    std::vector<int32_t>& taken = home_.received_score_rewards_ids;
    for (const TowerScoreRewardVO& reward : table_.score_reward) {
        // An unknown id or a reward already taken gives nothing and is answered with the unchanged
        // list.
        if (reward.id != wanted.int_value || Has(taken, reward.id)) continue;
        if (home_.score < reward.type) return TowerRefusal::NotOpen;
        taken.push_back(reward.id);
        const Goods goods = GoodsOf(reward.resource, reward.item_rewards);
        messages = Players::Give(player_, goods.resources, goods.items);
    }
    return S2C_IntArrHolder{taken};
}

Played<S2C_BoughtGoodsResult> TowerHome::Exchange(const C2S_TowerBuyGoods& wanted) {
    const TowerExchangeShopVO* goods = table_.exchange_shop.Find(wanted.goods_id);
    if (!goods || wanted.num < 1) return TowerRefusal::NothingThere;
    int32_t& bought = home_.bought_goods_id_to_times[wanted.goods_id];
    // A limit of -1 means no limit. The subtraction can't overflow as bought + num could: with a
    // limit of 5 and 3 bought, 2 more pass and 3 are refused.
    if (goods->num != -1 && wanted.num > goods->num - bought) return TowerRefusal::NothingThere;
    // The product of two 32-bit numbers needs 64 bits. Once it is known not to exceed the coins,
    // it fits into 32 bits again.
    const int64_t cost = int64_t{goods->cost} * wanted.num;
    if (cost > home_.coin) return TowerRefusal::TooDear;
    home_.coin -= static_cast<int32_t>(cost);
    bought += wanted.num;
    const Goods bought_goods = GoodsOf(goods->resource_rewards, goods->item_rewards, wanted.num);
    messages = Players::Give(player_, bought_goods.resources, bought_goods.items);
    return S2C_BoughtGoodsResult{home_.coin, home_.bought_goods_id_to_times};
}

void TowerHome::Settle(bool is_won) {
    const auto count = [](size_t size) { return static_cast<int32_t>(size); };
    const std::pair<int32_t, int32_t> achieved[] = {
        {floors, record_.floors},
        {battles, record_.battles_won},
        {hard_battles, record_.hard_battles},
        {collections, count(record_.climb.collections.size())},
        {hp_left, is_won ? record_.climb.hp : 0},
    };
    const TowerDifficultyInfoVO* difficulty = table_.difficulty_info.Find(record_.climb.difficulty);
    S2C_TowerChallengeResult& end = record_.end;
    end = {.difficulty = record_.climb.difficulty};
    for (const auto& [project, times] : achieved) {
        const TowerScoreInfoVO* worth = table_.score_info.Find(project);
        // Counts of 0 are left out of the result, so remaining health appears only after a
        // victory.
        if (!worth || times < 1) continue;
        end.achivements[project] = times;
        end.score_addition += worth->point * times;
    }
    // The coefficient is a percentage: 130 points at 150 become 195, which bring 195 / 5 = 39
    // coins.
    if (difficulty) end.score_addition = end.score_addition * difficulty->score_coefficient / 100;
    end.coin_addition = end.score_addition / score_of_a_coin;

    home_.score += end.score_addition;
    home_.coin += end.coin_addition;
    for (const auto& [id, next] : table_.difficulty_info) {
        const std::vector<int32_t> by_winning = {1, record_.climb.difficulty};
        if (is_won && next.unlock_condition == by_winning && !IsOpen(id))
            home_.unlock_difficultys.push_back(id);
    }
    record_.is_climbing = home_.has_single_progress = false;
    // Follows the changes to home_, so that the result shows the new totals.
    end.challenge_info = home_;

    auto best = std::find_if(record_.best.begin(), record_.best.end(),
                             [&](const auto& climb) { return climb.difficulty == record_.climb.difficulty; });
    if (best == record_.best.end())
        best = record_.best.insert(best, S2C_TowerRankPlayerInfo{.difficulty = record_.climb.difficulty});
    // An equal score still replaces the older entry and its time.
    if (end.score_addition < best->score) return;
    best->chapter = record_.node_chapter;
    best->score = end.score_addition;
    best->result_time = tolvi::Utils::GetCurrentMillisecond();
    best->is_win = is_won;
}

}  // namespace game
