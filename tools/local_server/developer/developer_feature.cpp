#include <algorithm>
#include <span>
#include <vector>

#include "base/number_set.h"
#include "config/records/campaign.h"
#include "config/records/guild.h"
#include "config/records/heroes.h"
#include "net/messages/account.h"
#include "net/messages/developer.h"
#include "net/messages/items_records.h"
#include "tools/local_server/endless/abyss.h"
#include "tools/local_server/energy/energy.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/server_feature.h"
#include "tools/local_server/story/story.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;

// Items have ids of six digits or more; lower ones are resources, such as silver.
Messages Give(const Asked& asked, const C2S_ItemReward& wanted) {
    constexpr int32_t first_item = 100'000;
    const S2C_UserResourcesVO resource{.type = wanted.id, .count = wanted.count};
    const S2C_ItemReward item{.id = wanted.id, .count = wanted.count};
    Messages messages;
    if (wanted.count <= 0) return messages;
    asked.players.Change(asked.player, [&](Player& player) {
        if (wanted.id < first_item) {
            messages = Players::Give(player, std::span(&resource, 1), {});
        } else {
            messages = Players::Give(player, {}, std::span(&item, 1));
        }
    });
    return messages;
}

Messages GiveHeroes(const Asked& asked) {
    std::vector<S2C_ItemReward> missing;
    const Player self = asked.Self();
    for (const auto& [id, hero] : asked.service.tables.Get<HeroConfigVO>().hero) {
        const bool has_card = hero.is_show_card == 1;
        if (has_card && !self.heroes.gve_card_package.Has(id)) missing.push_back({.id = id, .count = 1});
    }
    Messages messages;
    if (missing.empty()) return messages;
    asked.players.Change(asked.player,
                         [&](Player& player) { messages = Players::Give(player, {}, missing); });
    return messages;
}

Messages RaiseNobleLevel(const Asked& asked) {
    asked.players.Change(asked.player, [](Player& player) { ++player.character.peerage_info.peerage_level; });
    return {Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, asked.Self().character)};
}

// Marks all levels as passed, with those of the prologue.
Messages OpenAllLevels(const Asked& asked) {
    asked.players.Change(asked.player, [&](Player& player) {
        for (const LevelInfo& level : asked.service.tables.Get<LevelCampaignConfigVO>().level_info)
            tolvi::AddNumber(player.character.passed_gve_level, level.level - 1);
    });
    Messages messages = {Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, asked.Self().character)};
    for (const Messages& more : {TellEnergy(asked), OpenStory(asked), Messages{OpenWholeAbyss(asked)}})
        messages.insert(messages.end(), more.begin(), more.end());
    return messages;
}

Messages RaiseGuild(const Asked& asked) {
    const size_t highest = asked.service.tables.Get<GuildConfigVO>().guild_info.Count();
    int32_t id = 0;
    asked.players.Change([&](Changes& changes) {
        GuildRecord* own = changes.Of(guilds).OpenOf(asked.player);
        if (!own) return;
        own->info.level = std::max(static_cast<int32_t>(highest), 1);
        id = own->info.guild_id;
    });
    TellGuild(asked, id);
    return {};
}

constexpr ServerAnswer answers[] = {
    On<ask::CC_ADD_ITEMS, Give>(Who::Developers),
    On<ask::CC_ADD_PVP_CARDS, GiveHeroes>(Who::Developers),
    On<ask::ADD_VIP_LEVEL, RaiseNobleLevel>(Who::Developers),
    On<ask::CC_GUILD_LEVEL_MAX, RaiseGuild>(Who::Developers),
    On<ask::UNLOCK_ALL_BATTLE_LEVEL, OpenAllLevels>(),  // ./run --battle
};

}  // namespace

namespace server_features {
extern const ServerFeature developer{.answers = answers};
}

}  // namespace game
