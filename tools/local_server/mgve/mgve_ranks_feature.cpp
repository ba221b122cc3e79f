#include <algorithm>
#include <utility>
#include <vector>

#include "base/serialization/record_fields.h"
#include "config/managers/lookup.h"
#include "config/records/mode_campaigns.h"
#include "net/messages/mgve.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/ranks/best_runs.h"
#include "tools/local_server/refusals.h"

// Who holds out longest against the bosses, and what that brings.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// The waves for which a player was paid.
struct PaidWaves {
    std::vector<int32_t> waves;

    static const tolvi::RecordType Type;
};
const tolvi::RecordType PaidWaves::Type = [] {
    static constexpr tolvi::Field fields[] = {
        {"waves", offsetof(PaidWaves, waves), tolvi::value_type<std::vector<int32_t>>},
    };
    return tolvi::MakeRecordType<PaidWaves>("PaidWaves", fields);
}();
constexpr Kept<PaidWaves> paid_waves{"mgve_waves"};

S2C_MGVERankPlayerInfo PlaceOf(const S2C_GVERankPlayerInfo& run) {
    S2C_MGVERankPlayerInfo place{.session_id = run.session_id,
                                 .name = run.name,
                                 .image = run.image,
                                 .wave_index = run.wave_index,
                                 .use_time = static_cast<int32_t>(run.waste_time / 1000),
                                 .server_id = run.server_id,
                                 .gender = run.gender,
                                 .peerage_info = run.peerage_info,
                                 .level = run.level};
    const auto self =
        std::ranges::find(run.player_arr, run.session_id, &S2C_GVERankPlayerRoomInfo::session_id);
    if (run.is_win && self != run.player_arr.end()) place.damage = self->damage;
    return place;
}

S2C_MGVERankListInfo RanksFor(const Asked& asked) {
    std::vector<S2C_MGVERankPlayerInfo> places;
    for (const S2C_GVERankPlayerInfo& run : RunsOf(asked, GameMode::mgve, every_level, Company::Any))
        places.push_back(PlaceOf(run));
    return RankListOf<S2C_MGVERankListInfo>(std::move(places), asked.player);
}

S2C_MGVEEntrance EntranceFor(const Asked& asked) {
    S2C_MGVEEntrance entrance{.rank_list = RanksFor(asked)};
    entrance.info = {.max_wave = entrance.rank_list.self_info.wave_index,
                     .received_wave_rewards = asked.players.Find(asked.player, paid_waves).waves};
    return entrance;
}

Messages TellEntrance(const Asked& asked) {
    return {Say(answer::MGVE_INFO, EntranceFor(asked))};
}
// There is no other server.
Messages TellRanksOfAll(const Asked& asked) {
    return {Say(answer::MGVE_ALL_SERVER_RANK_LIST, RanksFor(asked))};
}

Messages PayWave(const Asked& asked, const C2S_IntHolder& wave) {
    const auto& rewards = asked.service.tables.Get<MGveLevelCampaignConfigVO>().wave_reward;
    const MGveWaveRewardVO* reward = FirstWhere(rewards, &MGveWaveRewardVO::wave, wave.int_value);
    if (!reward || EntranceFor(asked).info.max_wave < reward->wave)
        return {Refuse(answer::MGVE_RECEIVE_WAVE_REWARDS_ERROR, Refused::WaveNotReached)};
    Messages messages;
    bool is_paid = false;
    asked.players.Change(asked.player, paid_waves, [&](PaidWaves& paid, Player& player) {
        is_paid = std::ranges::find(paid.waves, reward->wave) != paid.waves.end();
        if (is_paid) return;
        paid.waves.push_back(reward->wave);
        const Goods goods = GoodsOf(reward->resource_rewards, reward->item_rewards);
        messages = Players::Give(player, goods.resources, goods.items);
    });
    if (is_paid) return {Refuse(answer::MGVE_RECEIVE_WAVE_REWARDS_ERROR, Refused::AlreadyTaken)};
    messages.push_back(Say(answer::MGVE_RECEIVE_WAVE_REWARDS, EntranceFor(asked)));
    return messages;
}

constexpr ServerAnswer answers[] = {
    On<ask::MGVE_INFO, TellEntrance>(),
    On<ask::MGVE_ALL_SERVER_RANK_LIST, TellRanksOfAll>(),
    On<ask::MGVE_RECEIVE_WAVE_REWARDS, PayWave>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature mgve_ranks{.answers = answers};
}

}  // namespace game
