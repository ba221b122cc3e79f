/*
 * Lists the guild shop's goods and sells them. Both requests use IsOpen for the conditions and
 * TimesBought for the weekly count, so the list and the purchase judge alike. The counts belong to
 * the player's own deeds, not to the guild. Buy checks, takes the price, counts and hands out the
 * goods within one change of the player, and builds its answer from what that change left behind.
 */
#include "config/managers/lookup.h"
#include "config/records/guild.h"
#include "engine/core/text.h"
#include "net/messages/guild.h"
#include "net/messages/items.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/guilds/refusals.h"
#include "tools/local_server/heroes/price.h"

// The guild shop, where members pay with their contribution. Its limits begin anew each week.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// Every condition must hold, and goods without conditions are open. A type other than these two is
// given the needed value itself and so never closes anything. With type 13 and value "5", a guild
// of level 4 finds the goods closed.
bool IsOpen(const GuildShop& goods, const GuildRecord& guild, const Player& self) {
    constexpr int32_t player_level = 1, guild_level = 13;
    for (const ConditionLimit& limit : goods.limited) {
        int32_t needed = 0;
        engine::ParseNumber(limit.value, needed);
        const int32_t reached = limit.type == player_level  ? self.character.level
                                : limit.type == guild_level ? guild.info.level
                                                            : needed;
        if (reached < needed) return false;
    }
    return true;
}

int32_t TimesBought(const GuildDeeds& deeds, int32_t goods) {
    // Counts from another week are read as 0 but stay stored until the next purchase, so that
    // listing changes nothing.
    const int32_t* times = deeds.bought_in == Calendar::ThisWeek() ? deeds.bought.Find(goods) : nullptr;
    return times ? *times : 0;
}

Messages ListGoods(const Asked& asked) {
    const Guilds all = asked.players.Find(guilds);
    const GuildRecord* own = all.Of(asked.player);
    if (!own) return {Refuse(answer::GUILD_SHOP_INFO_ERROR, refused::HasNoGuild)};
    const GuildDeeds deeds = asked.players.Find(asked.player, guild_deeds);
    const Player self = asked.Self();
    S2C_GuildShopInfo list;
    // Closed goods are listed too, marked as not opened.
    for (const GuildShop& goods : asked.service.tables.Get<GuildConfigVO>().guild_shop) {
        list.guild_shop_user_infos.push_back({.level = goods.level,
                                              .id = goods.id,
                                              .user_purchase_times = TimesBought(deeds, goods.id),
                                              .opened = IsOpen(goods, *own, self)});
    }
    return {Say(answer::GUILD_SHOP_INFO, list)};
}

Messages Buy(const Asked& asked, const C2S_GuildShopPurchase& wanted) {
    const GuildConfigVO& table = asked.service.tables.Get<GuildConfigVO>();
    const GuildShop* goods = FirstWhere(table.guild_shop, &GuildShop::id, wanted.id);
    Refused why_not = Refused::No;
    Messages messages;
    const Guilds all = asked.players.Find(guilds);
    const GuildRecord* own = all.Of(asked.player);
    asked.players.Change(asked.player, guild_deeds, [&](GuildDeeds& deeds, Player& self) {
        // An unknown id leaves goods null, which is refused below before anything else uses it.
        const int32_t bought = goods ? TimesBought(deeds, goods->id) : 0;
        const int32_t count = wanted.purchase_num;
        if (!own) {
            why_not = refused::HasNoGuild;
        } else if (!goods || !IsOpen(*goods, *own, self)) {
            // The count must be at least 1, or the price would be zero or negative. Subtracting on
            // the right avoids the overflow that bought + count could have. With a limit of 5 and
            // 3 bought, 2 more pass and 3 don't.
            why_not = refused::NotSoldYet;
        } else if (count < 1 || count > goods->num - bought) {
            why_not = refused::EnoughOfGoods;
        } else {
            Price price = Price::Of({}, goods->cost_rewards);
            for (S2C_ItemReward& cost : price.items) cost.count *= count;
            if (!price.TakeFrom(self)) why_not = refused::TooDearForGuild;
        }
        // Nothing has been counted or given so far, so a refusal can simply leave.
        if (why_not != Refused::No) return;
        // The first purchase of a week drops the old counts. This must happen before bought_in is
        // set, which would make them look current.
        if (deeds.bought_in != Calendar::ThisWeek()) deeds.bought = {};
        deeds.bought_in = Calendar::ThisWeek();
        deeds.bought[goods->id] += count;
        const Goods packs = GoodsOf(goods->resource_rewards, goods->item_rewards, count);
        messages = Players::Give(self, packs.resources, packs.items);
    });
    if (why_not != Refused::No) return {Refuse(answer::GUILD_SHOP_BUY_ERROR, why_not)};
    // Read again after the change, so that the items show both what was paid and what was
    // received.
    messages.push_back(Say(answer::PACKAGE_BASE_SYNC, asked.Self().items));
    messages.push_back(Say(answer::GUILD_SHOP_BUY));
    return messages;
}

constexpr ServerAnswer shop_answers[] = {
    On<ask::GUILD_SHOP_INFO, ListGoods>(),
    On<ask::GUILD_SHOP_BUY, Buy>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature guild_shop{.answers = shop_answers};
}

}  // namespace game
