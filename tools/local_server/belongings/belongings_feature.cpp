#include <algorithm>
#include <random>

#include "config/managers/lookup.h"
#include "config/records/items.h"
#include "config/records/shared.h"
#include "net/messages/account.h"
#include "net/messages/items.h"
#include "tools/local_server/energy/energy.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/heroes/formations.h"
#include "tools/local_server/ornaments/ornaments.h"
#include "tools/local_server/refusals.h"
#include "tools/local_server/server_feature.h"
#include "tools/local_server/story/story.h"

namespace game {

namespace {

Messages TellAll(const Asked& asked) {
    const Player self = asked.Self();
    return {Say(S2C_MESSAGE_TYPE::PACKAGE_BASE_SYNC, self.items),
            Say(S2C_MESSAGE_TYPE::PACKAGE_GVE_HERO_SYNC, self.heroes),
            Say(S2C_MESSAGE_TYPE::PACKAGE_GVE_PET_SYNC, self.pets),
            Say(S2C_MESSAGE_TYPE::PACKAGE_GVE_EQUIP_SYNC, MakingOf(asked)),
            Say(S2C_MESSAGE_TYPE::FORMATION_PACKAGE_SYNC, {.formation_info = FormationsOf(asked)})};
}

// The answer with which something was given may have been lost with the old connection.
Messages TellAgain(const Asked& asked) {
    Messages messages = TellAll(asked);
    messages.push_back(Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, asked.Self().character));
    return messages;
}

// The id of the pool from which a gift bag draws; 0 for items that aren't gift bags.
int32_t PoolOf(const ItemInfo* item) {
    constexpr int32_t gift_bag = 1;  // ways in which items are used
    const bool is_bag = item && item->use_type == gift_bag && item->knapsack_use.size() > 2;
    return is_bag ? item->knapsack_use[2] : 0;
}

// Whether the player would get nothing by it: only skins and ornaments that he has already.
bool BringsNothing(const ServerTables& tables, const Player& player, const GiftBagInfo& lot) {
    if (!lot.resource.Empty()) return false;
    return !FirstWhere(lot.item_rewards, [&](const ItemRewardConfigVO& item) {
        constexpr int32_t ids_of_a_hero = 100;  // the first is himself, who becomes cards
        const bool has_skin = item.id % ids_of_a_hero != 0 && Has(player.heroes.hero_have_skin_ids, item.id);
        return !has_skin && !KeepsOrnament(tables, player, item.id);
    });
}

// Opens a bag: one of the things in its pool is drawn.
Messages OpenBag(const Asked& asked, const C2S_IntHolder& bag) {
    const ItemConfigVO& table = asked.service.tables.Get<ItemConfigVO>();
    const int32_t pool = PoolOf(table.item.Find(bag.int_value));
    std::vector<const GiftBagInfo*> lots;
    for (const auto& [id, lot] : table.gift_bag) {
        if (lot.pool_id == pool) lots.push_back(&lot);
    }
    Messages messages;
    asked.players.Change(asked.player, [&](Player& player) {
        std::vector<S2C_Item>& items = player.items.item_package;
        const auto owned =
            std::ranges::find_if(items, [&](const S2C_Item& item) { return item.pid == bag.int_value; });
        if (lots.empty() || owned == items.end() || owned->num < 1) return;
        if (--owned->num == 0) items.erase(owned);
        const std::vector<const GiftBagInfo*> all = lots;
        std::erase_if(
            lots, [&](const GiftBagInfo* lot) { return BringsNothing(asked.service.tables, player, *lot); });
        if (lots.empty()) lots = all;
        const GiftBagInfo& lot = *lots[std::random_device()() % lots.size()];
        const Goods goods = GoodsOf(lot.resource, lot.item_rewards);
        messages = Players::Give(player, goods.resources, goods.items);
        messages.push_back(Say(S2C_MESSAGE_TYPE::ITEM_OPEN));
    });
    if (messages.empty()) return {Refuse(S2C_MESSAGE_TYPE::ITEM_OPEN_ERROR, refused::NoSuchItem)};
    for (const Messages& more : {TellEnergy(asked), TellStory(asked)})
        messages.insert(messages.end(), more.begin(), more.end());
    return messages;
}

constexpr ServerAnswer answers[] = {On<C2S_MESSAGE_TYPE::ITEM_OPEN, OpenBag>()};

}  // namespace

namespace server_features {
extern const ServerFeature belongings{.answers = answers, .after_login = TellAll, .after_return = TellAgain};
}

}  // namespace game
