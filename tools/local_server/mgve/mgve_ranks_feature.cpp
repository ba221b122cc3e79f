#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "base/utils.h"
#include "config/managers/lookup.h"
#include "config/records/mode_campaigns.h"
#include "config/records/play_with.h"
#include "engine/core/text.h"
#include "net/messages/mgve.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/mail/mailbox.h"
#include "tools/local_server/mgve/mgve_ranks.h"
#include "tools/local_server/mgve/mgve_runs.h"
#include "tools/local_server/mgve/refusals.h"
#include "tools/local_server/people.h"
#include "tools/local_server/ranks/best_runs.h"
#include "tools/local_server/social/social.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

using Place = S2C_MGVERankPlayerInfo;

// The result of a sample player. Only the best of them have won.
Place SampleRun(int32_t number) {
    constexpr int32_t last_wave = 11, winners = 3;
    return {.session_id = People()[static_cast<size_t>(number)].player.id,
            .wave_index = last_wave - number / 2,
            .use_time = 405 + 13 * number,
            .damage = engine::BigInt(number < winners ? 900'000 - 131'000 * number : 0)};
}

// The ranking of all servers is the same, as there's only this one.
Messages TellRanksOfAll(const Asked& asked) {
    return {Say(answer::MGVE_ALL_SERVER_RANK_LIST, MgveRanksFor(asked))};
}

Messages PayWave(const Asked& asked, const C2S_IntHolder& wave) {
    const auto& rewards = asked.service.tables.Get<MGveLevelCampaignConfigVO>().wave_reward;
    const MGveWaveRewardVO* reward = FirstWhere(rewards, &MGveWaveRewardVO::wave, wave.int_value);
    MgveRuns now = MgveRuns::Of(asked);
    const auto refuse = [](Refused why) -> Messages {
        return {Refuse(answer::MGVE_RECEIVE_WAVE_REWARDS_ERROR, why)};
    };
    if (!reward || now.best.wave_index < reward->wave) return refuse(refused::WaveNotReached);
    if (Has(now.received_wave_rewards, reward->wave)) return refuse(refused::AlreadyTaken);
    now.received_wave_rewards.push_back(reward->wave);
    Messages messages;
    asked.players.Change(asked.player, mgve_runs, [&](MgveRuns& runs, Player& player) {
        runs = now;
        const Goods goods = GoodsOf(reward->resource_rewards, reward->item_rewards);
        messages = Players::Give(player, goods.resources, goods.items);
    });
    messages.push_back(
        Say(answer::MGVE_RECEIVE_WAVE_REWARDS,
            {.info = {.max_wave = now.best.wave_index, .received_wave_rewards = now.received_wave_rewards}}));
    return messages;
}

// All results of that week, as they are saved.
std::vector<Place> ResultsOf(const Players& players, int64_t week) {
    constexpr int32_t samples = 12;
    std::vector<Place> results;
    for (int32_t number = 0; number < samples; ++number) results.push_back(SampleRun(number));
    for (const int32_t player : players.Ids()) {
        const auto runs = players.See(player, mgve_runs);
        if (runs->week == week && runs->best.wave_index > 0) results.push_back(runs->best);
    }
    return results;
}

// The same with what lists show of each player, and with the best first.
std::vector<Place> PlacesOf(const Asked& asked, int64_t week) {
    std::vector<Place> places;
    for (const Place& result : ResultsOf(asked.players, week)) {
        Place& place = places.emplace_back(Shown<Place>(PageOf(asked, result.session_id)));
        place.wave_index = result.wave_index;
        place.use_time = result.use_time;
        place.damage = result.damage;
    }
    std::ranges::stable_sort(places, [](const Place& a, const Place& b) { return IsBetter(a, b); });
    return places;
}

// ---- what places bring when their week is over

// What a player has earned by waves and not taken.
Goods UntakenOf(const MGveLevelCampaignConfigVO& table, const MgveRuns& runs) {
    Goods goods;
    for (const MGveWaveRewardVO& reward : table.wave_reward) {
        if (runs.best.wave_index >= reward.wave && !Has(runs.received_wave_rewards, reward.wave))
            AddUp(goods, GoodsOf(reward.resource_rewards, reward.item_rewards));
    }
    return goods;
}

// The letter with a rank's reward. The last row of the table has no ranks, and is for all others.
S2C_MailVO LetterOf(const MGveLevelCampaignConfigVO& table, int64_t week, int32_t rank,
                    const Goods& untaken) {
    const MGveRankRewardVO* reward =
        FirstWhere(table.current_server_reward, [rank](const MGveRankRewardVO& row) {
            return row.type.empty() || (row.type.front() <= rank && rank <= row.type.back());
        });
    Goods goods = reward ? GoodsOf(reward->resource_rewards, reward->item_rewards) : Goods();
    AddUp(goods, untaken);
    return {.mail_id = engine::Concat("mgve-", week),
            .title = "MGVE_MAIL_TITLE",
            .content = "MGVE_MAIL",
            .resources = goods.resources,
            .item_rewards = goods.items,
            .attachment_list = {std::to_string(rank)}};
}

// The ornaments that the best of all servers wear for a while.
S2C_MGVEAllServerRewards OrnamentsOf(const Asked& asked, int32_t rank) {
    const auto* reward =
        FirstWhere(asked.service.tables.Get<MGveLevelCampaignConfigVO>().full_server_reward,
                   [rank](const MGVEFullServerRewardVO& row) {
                       return !row.rank.empty() && row.rank.front() <= rank && rank <= row.rank.back();
                   });
    S2C_MGVEAllServerRewards won{.rank = rank};
    for (const int32_t id : reward ? reward->ornaments : std::vector<int32_t>()) {
        const PlayWithOrnament* row =
            asked.service.tables.Get<PlayWithConfigVO>().play_with_ornament.Find(id);
        won.ornaments.ornaments.push_back(
            {.id = id,
             .expire_time = tolvi::Utils::GetCurrentMillisecond() +
                            int64_t{FieldOf(row, &PlayWithOrnament::card_effectivetime)} * 1000});
    }
    return won;
}

// The last week whose rewards were given.
constexpr Common<C2S_IntHolder> paid_week{"mgve_week"};
// Ornaments that the player has won and hasn't been told of.
constexpr Kept<S2C_MGVEAllServerRewards> won_ornaments{"mgve_won"};

constexpr ServerAnswer rank_answers[] = {
    On<ask::MGVE_ALL_SERVER_RANK_LIST, TellRanksOfAll>(),
    On<ask::MGVE_RECEIVE_WAVE_REWARDS, PayWave>(),
};

}  // namespace

void PayPlaces(GameService& service) {
    const Asked asked = service.For(0);
    const int64_t now = Calendar::ThisWeek();
    const int64_t last = asked.players.Find(paid_week).int_value;
    if (last >= now) return;  // if it's later, this clock is wrong
    const std::vector<Place> places = last == 0 ? std::vector<Place>() : PlacesOf(asked, last);
    const auto& table = service.tables.Get<MGveLevelCampaignConfigVO>();
    std::vector<int32_t> paid;
    asked.players.Change([&](Changes& all) {
        if (all.Of(paid_week).int_value >= now) return;  // another server was faster
        all.Of(paid_week).int_value = static_cast<int32_t>(now);
        int32_t rank = 0;
        for (const Place& place : places) {
            ++rank;
            if (!all.Has(place.session_id)) continue;
            const Goods untaken = UntakenOf(table, all.Of(place.session_id, mgve_runs));
            all.Of(place.session_id, mailbox).Put(LetterOf(table, last, rank, untaken));
            const S2C_MGVEAllServerRewards won = OrnamentsOf(asked, rank);
            for (const S2C_SimpleOrnament& ornament : won.ornaments.ornaments)
                all.Of(place.session_id).ornaments.ornaments.push_back({.id = ornament.id, .num = 1});
            all.Of(place.session_id, won_ornaments) = won;
            paid.push_back(place.session_id);
        }
    });
    for (const int32_t player : paid) service.Tell(player, NewMail());
}

Messages TellWonOrnaments(const Asked& asked) {
    const S2C_MGVEAllServerRewards won = asked.players.Find(asked.player, won_ornaments);
    if (won.ornaments.ornaments.empty()) return {};
    asked.players.Change(asked.player, won_ornaments,
                         [](S2C_MGVEAllServerRewards& told, Player&) { told = {}; });
    return {Say(answer::MGVE_ALL_SERVER_REWARDS, won)};
}

bool WouldBeAmong(const Asked& asked, int32_t places, const Place& run) {
    return std::ranges::count_if(ResultsOf(asked.players, Calendar::ThisWeek()),
                                 [&](const Place& other) { return IsBetter(other, run); }) < places;
}

S2C_MGVERankListInfo MgveRanksFor(const Asked& asked) {
    return RankListOf<S2C_MGVERankListInfo>(PlacesOf(asked, Calendar::ThisWeek()), asked.player);
}

namespace server_features {
extern const ServerFeature mgve_ranks{
    .answers = rank_answers, .after_login = TellWonOrnaments, .tick = [](GameService& service) {
        service.DoOnceIn(Calendar::ThisWeek(), "pay places", [&] { PayPlaces(service); });
    }};
}

}  // namespace game
