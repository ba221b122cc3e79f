#include <algorithm>
#include <functional>
#include <tuple>
#include <utility>
#include <vector>

#include "config/managers/lookup.h"
#include "config/records/mode_campaigns.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/goods.h"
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

// Only the best of the sample players have won.
Place SampleRun(int32_t number) {
    constexpr int32_t last_wave = 12, winners = 3;
    return {.wave_index = last_wave - number / 2,
            .use_time = 405 + 13 * number,
            .damage = engine::BigInt(number < winners ? 900'000 - 131'000 * number : 0)};
}

// There is no other server.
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

constexpr ServerAnswer rank_answers[] = {
    On<ask::MGVE_ALL_SERVER_RANK_LIST, TellRanksOfAll>(),
    On<ask::MGVE_RECEIVE_WAVE_REWARDS, PayWave>(),
};

}  // namespace

S2C_MGVERankListInfo MgveRanksFor(const Asked& asked) {
    constexpr int32_t samples = 12, this_server = 1;
    std::vector<Place> places;
    const auto add = [&](int32_t player, const Place& run) {
        if (run.wave_index == 0) return;
        Place& place = places.emplace_back(Shown<Place>(PageOf(asked, player)));
        place.server_id = this_server;
        place.wave_index = run.wave_index;
        place.use_time = run.use_time;
        place.damage = run.damage;
    };
    for (int32_t number = 0; number < samples; ++number)
        add(People()[static_cast<size_t>(number)].player.id, SampleRun(number));
    for (const int32_t player : asked.players.Ids())
        add(player, MgveRuns::Of(asked.service.For(player)).best);
    std::ranges::stable_sort(places, std::greater(), [](const Place& place) {
        return std::tuple(place.damage, place.wave_index, -place.use_time);
    });
    return RankListOf<S2C_MGVERankListInfo>(std::move(places), asked.player);
}

namespace server_features {
extern const ServerFeature mgve_ranks{.answers = rank_answers};
}

}  // namespace game
