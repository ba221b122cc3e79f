#include <utility>

#include "config/managers/lookup.h"
#include "net/messages/endless.h"
#include "net/messages/items.h"
#include "tools/local_server/endless/abyss.h"
#include "tools/local_server/endless/refusals.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/price.h"

// The lobby of the abyss: a player's progress, and rewards without a battle.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

Messages TellProgress(const Asked& asked) {
    return {Say(answer::GET_ALCHEMY_INFO, AbyssOf(asked))};
}

Messages TellKeys(const Asked& asked) {
    S2C_MapHolder keys;
    for (const EndlessLevelInfo& level : asked.service.tables.Get<EndlessLevelCampaignConfigVO>().level_info)
        keys.map[level.level] = KeyInUse(asked, level.level);
    return {Say(answer::ENDLESS_GET_USE_KEY_INFO, keys)};
}

// Gives the day's rewards without a battle, up to the wave that the player has reached alone.
Messages Sweep(const Asked& asked, const C2S_IntHolder& wanted) {
    const auto& table = asked.service.tables.Get<EndlessLevelCampaignConfigVO>();
    const EndlessLevelInfo* info = FirstWhere(table.level_info, &EndlessLevelInfo::level, wanted.int_value);
    if (!info || info->use_sweep_item.Empty())
        return {Refuse(answer::EGVE_REWARD_SWEEP_POWER_ERROR, refused::NoSweepThere)};
    const int32_t key = KeyInUse(asked, info->level);
    Refused why_not = Refused::No;
    Messages messages;
    asked.players.Change(asked.player, abyss_records, [&](AbyssRecords& records, Player& player) {
        AbyssLevel level = records.Of(info->level);
        const Goods goods = PayToday(table, level, level.furthest_alone, key);
        why_not = level.furthest_alone < info->sweep_limit                ? refused::NotDeepEnough
                  : level.sweeps > 0                                      ? refused::SweptToday
                  : goods.resources.empty() && goods.items.empty()        ? refused::NothingToSweep
                  : !Price::Of({}, info->use_sweep_item).TakeFrom(player) ? refused::TooDear
                                                                          : Refused::No;
        if (why_not != Refused::No) return;
        ++level.sweeps;
        records.Of(info->level) = std::move(level);
        messages = Players::Give(player, goods.resources, goods.items);
        messages.push_back(Say(answer::PACKAGE_BASE_SYNC, player.items));
    });
    if (why_not != Refused::No) return {Refuse(answer::EGVE_REWARD_SWEEP_POWER_ERROR, why_not)};
    messages.push_back(Say(answer::GET_ALCHEMY_INFO, AbyssOf(asked)));
    return messages;
}

constexpr ServerAnswer lobby_answers[] = {
    On<ask::GET_ALCHEMY_INFO, TellProgress>(),
    On<ask::ENDLESS_GET_USE_KEY_INFO, TellKeys>(),
    On<ask::EGVE_REWARD_SWEEP_POWER, Sweep>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature endless_lobby{.answers = lobby_answers};
}

}  // namespace game
