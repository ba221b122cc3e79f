#include <algorithm>
#include <charconv>
#include <iterator>
#include <utility>

#include "config/constants/game_names.h"
#include "config/constants/resources.h"
#include "config/managers/lobby/spending_limits.h"
#include "config/records/guild.h"
#include "config/records/shared.h"
#include "config/records/shop.h"
#include "engine/core/text.h"
#include "net/messages/account.h"
#include "net/messages/draws.h"
#include "net/messages/gve.h"
#include "net/messages/items.h"
#include "net/messages/recharge.h"
#include "tools/local_server/battle_pass/battle_pass.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/guilds/red_packets.h"
#include "tools/local_server/login/account.h"
#include "tools/local_server/ornaments/ornaments.h"
#include "tools/local_server/recharge/orders.h"
#include "tools/local_server/recharge/privileges.h"
#include "tools/local_server/recharge/refusals.h"
#include "tools/local_server/recharge/stakes.h"
#include "tools/local_server/system_settings.h"

namespace game {

RECORD(Order, trade_no, product, is_paid, thing);
RECORD(Orders, count, open, bought, cards, heroes, week, month, spent, held);

namespace {

// Whether this product is the hero for a first payment, at one of his prices.
bool IsFirstHero(const ShopConfigVO& shop, const std::string& product) {
    constexpr std::string_view offers[] = {OTHER_PAY_ID::BATTLE_PAY_LVBU,
                                           OTHER_PAY_ID::BATTLE_PAY_LVBU_DISCOUNT};
    return std::ranges::any_of(offers, [&](std::string_view offer) {
        const OtherPayIdVO* row = shop.other_pay_id.Find(std::string(offer));
        return row && row->pay_id == product;
    });
}

Said TellOfFirstHero(const Asked& asked) {
    const ShopConfigVO& shop = asked.service.tables.Get<ShopConfigVO>();
    const auto bought = asked.players.Find(asked.player, orders).bought.Keys();
    const bool has_bought =
        std::ranges::any_of(bought, [&](const std::string& product) { return IsFirstHero(shop, product); });
    return Say(S2C_MESSAGE_TYPE::BATTLE_FIRST_RECHARGE_INFO, {.battle_has_bought = has_bought});
}

bool IsJade(const Asked& asked, const std::string& product) {
    const ShopConfigVO& shop = asked.service.tables.Get<ShopConfigVO>();
    return !CardOf(shop, product) && !IsFirstHero(shop, product) && !IsPass(asked, product) &&
           !FindRedPackage(asked, product);
}

// Offered until he has bought jade: other purchases leave what the offer promises.
void OfferFirstPurchase(const Asked& asked, Messages& messages) {
    const auto bought = asked.players.Find(asked.player, orders).bought.Keys();
    const bool has_bought =
        std::ranges::any_of(bought, [&](const std::string& product) { return IsJade(asked, product); });
    messages.push_back(Say(S2C_MESSAGE_TYPE::FIRST_RECHARGE_INFO, {.has_bought = has_bought}));
}

}  // namespace

static std::string_view FieldIn(std::string_view attachment, std::string_view mark) {
    const size_t field = attachment.find(mark);
    if (field == std::string_view::npos) return {};
    const std::string_view rest = attachment.substr(field + mark.size());
    return rest.substr(0, rest.find('&'));
}
std::string ProductIn(std::string_view attachment) {
    constexpr size_t longest = 100;  // bytes: it's saved with each order
    const std::string_view product = FieldIn(attachment, "rid=");
    return std::string(product.size() <= longest ? product : "");
}
int32_t ThingIn(std::string_view attachment) {
    int32_t thing = 0;
    return engine::ParseNumber(FieldIn(attachment, "tid="), thing) ? thing : 0;
}

int64_t SpentBy(const Players& players, int32_t player) {
    const Orders all = players.Find(player, orders);
    return all.month == Calendar::ThisMonth() ? all.spent : 0;
}

bool TakePayment(Players& players, const std::string& trade_no) {
    int32_t player = 0;  // the number begins with his
    std::from_chars(trade_no.data(), trade_no.data() + trade_no.size(), player);
    bool is_paid = false;
    players.Change(player, orders, [&](Orders& all, Player&) {
        const auto order = std::ranges::find(all.open, trade_no, &Order::trade_no);
        if (order == all.open.end()) return;
        if (!order->is_paid && order->product == all.held) {
            order->is_paid = true;
            all.held.clear();
        }
        is_paid = order->is_paid;
    });
    return is_paid;
}

Messages DeliverPaid(const Asked& asked) {
    const int64_t month = Calendar::ThisMonth();
    Messages messages;
    if (asked.players.Find(asked.player, orders).open.empty()) return messages;
    bool has_cards = false, has_hero = false, has_pass = false;
    std::vector<int32_t> packets;  // red ones
    asked.players.Change([&](Changes& changes) {
        Orders& all = changes.Of(asked.player, orders);
        Player& player = changes.Of(asked.player);
        Goods goods, presents;
        S2C_PeerageInfo& noble = player.character.peerage_info;
        for (const Order& order : all.open) {
            const VipShopVO* product = asked.service.tables.Get<ShopConfigVO>().money.Find(order.product);
            if (!order.is_paid || !product) continue;
            if (std::exchange(all.month, month) != month) all.spent = 0;
            all.spent += product->need_money;
            if (const VipCardShopVO* card = CardOf(asked.service.tables.Get<ShopConfigVO>(), order.product)) {
                ++all.bought[order.product];
                all.cards.push_back(card->id);
                has_cards = true;
                continue;
            }
            if (IsFirstHero(asked.service.tables.Get<ShopConfigVO>(), order.product)) {
                ++all.bought[order.product];
                const int32_t hero = FieldOf(
                    Setting(asked.service.tables, SYSTEMCONFIG_ID::BATTLE_FIRST_CHARGE), &SystemVO::intvalue);
                all.heroes.push_back(hero);
                presents.items.push_back({hero, 1});
                has_hero = true;
                continue;
            }
            const bool is_first = all.bought[order.product]++ == 0;
            noble.peerage_exp += product->vip_exp;
            if (IsPass(asked, order.product)) {
                has_pass = true;
                AddUp(goods, OpenPass(asked, changes, *product));
                continue;
            }
            if (const GuildRedPackVO* package = FindRedPackage(asked, order.product)) {
                packets.push_back(order.thing);
                AddUp(goods, SendPaidPacket(asked, changes, *package, order.thing));
                continue;
            }
            // The first purchase of each pack brings twice as much.
            goods.resources.push_back({.type = Resource::jade, .count = product->gouyu * (is_first ? 2 : 1)});
        }
        std::erase_if(all.open, [](const Order& order) { return order.is_paid; });
        for (const MoneyRewardVO& row : asked.service.tables.Get<ShopConfigVO>().money_reward) {
            if (row.level <= noble.peerage_level || row.vip_exp > noble.peerage_exp) continue;
            noble.peerage_level = row.level;
            AddUp(presents, GoodsOf(row.resource, row.item_rewards));
        }
        const bool has_presents = !presents.resources.empty() || !presents.items.empty();
        if (goods.resources.empty() && goods.items.empty() && !has_presents) return;
        // The client shows these with the new noble level, and has to know heroes among them by then.
        Players::Give(player, presents.resources, presents.items);
        messages = Players::Give(player, goods.resources, goods.items);
        messages.insert(messages.begin(), Say(S2C_MESSAGE_TYPE::PACKAGE_GVE_HERO_SYNC, player.heroes));
    });
    for (const int32_t number : packets) AnnouncePacket(asked, number);
    if (has_cards || has_hero) PlayCards(asked);
    if (has_pass) messages.push_back(TellOpenPass(asked));
    if (has_hero) messages.push_back(TellOfFirstHero(asked));
    if (!has_cards && packets.empty() && messages.empty()) return messages;
    messages.push_back(Say(S2C_MESSAGE_TYPE::UPDATE_ACCOUNT_INFO, AccountOf(asked, asked.player)));
    messages.push_back(TellGodLevel(asked));
    messages.push_back(Say(S2C_MESSAGE_TYPE::RECHARGE_FINISH));
    OfferFirstPurchase(asked, messages);
    ShowOthers(asked);  // his noble rank
    return messages;
}

namespace {

bool IsTooYoungToPay(const Asked& asked, int32_t price) {
    constexpr SYSTEMCONFIG_ID limits[] = {SYSTEMCONFIG_ID::ANTIINDULGE_LIMIT8,
                                          SYSTEMCONFIG_ID::ANTIINDULGE_LIMIT16,
                                          SYSTEMCONFIG_ID::ANTIINDULGE_LIMIT18};
    int64_t spent = SpentBy(asked.players, asked.player);
    // Orders that are paid but not delivered count, too.
    for (const Order& order : asked.players.Find(asked.player, orders).open) {
        if (order.is_paid)
            spent += FieldOf(asked.service.tables.Get<ShopConfigVO>().money.Find(order.product),
                             &VipShopVO::need_money);
    }
    return std::ranges::any_of(limits, [&](SYSTEMCONFIG_ID id) {
        const SystemVO* setting = Setting(asked.service.tables, id);
        return setting && SpendingLimit::Of(*setting).Forbids(price, asked.service.age, spent);
    });
}

// Checks whether a product can be paid for, and holds it back for the player. Refuses passes that he has
// already, and payments above the limit for minors.
template <auto reply>
Messages HoldBack(const Asked& asked, const C2S_RechargeMoneyQuery& wanted) {
    const std::string bought = ProductIn(wanted.attach);
    const VipShopVO* product = asked.service.tables.Get<ShopConfigVO>().money.Find(bought);
    const int32_t price = product ? product->need_money : wanted.money;
    const Refused refused = IsPass(asked, bought) && HasPass(asked) ? refused::PassIsOpen
                            : IsTooYoungToPay(asked, price)         ? refused::TooMuchForMinors
                                                                    : Refused::No;
    if (refused == Refused::No)
        asked.players.Change(asked.player, orders, [&](Orders& all, Player&) { all.held = bought; });
    return {Say(reply, {.error_code = static_cast<int32_t>(refused),
                        .inventory_id = asked.players.Find(asked.player, orders).count + 1})};
}

// Sends what the player has bought. The rewards of noble levels are given with the level, so all up to his
// own count as taken.
template <auto reply>
Messages TellBought(const Asked& asked) {
    S2C_RechargeRewardInfo info{.charged_map = asked.players.Find(asked.player, orders).bought};
    const int32_t level = asked.Self().character.peerage_info.peerage_level;
    for (const MoneyRewardVO& row : asked.service.tables.Get<ShopConfigVO>().money_reward) {
        if (row.level <= level) info.list.push_back(row.vip_exp);
    }
    return {Say(reply, info)};
}

}  // namespace

Messages GiveWelfare(const Asked& asked) {
    const int64_t week = Calendar::ThisWeek();
    const int32_t level = asked.Self().character.peerage_info.peerage_level;
    Messages messages;
    if (level == 0 || asked.players.Find(asked.player, orders).week >= week) return messages;
    asked.players.Change(asked.player, orders, [&](Orders& all, Player& player) {
        all.week = week;
        const MoneyRewardVO* row =
            FirstWhere(asked.service.tables.Get<ShopConfigVO>().money_reward, &MoneyRewardVO::level, level);
        if (!row) return;
        const Goods presents = GoodsOf(row->week_resource, row->week_item_rewards);
        messages = Players::Give(player, presents.resources, presents.items);
    });
    return messages;
}

namespace {

// Delivers goods first that were paid just before the connection ended.
Messages TellAfterLogin(const Asked& asked) {
    Messages messages = GiveBack(asked), paid = DeliverPaid(asked), welfare = GiveWelfare(asked);
    std::ranges::move(paid, std::back_inserter(messages));
    messages.push_back(TellOfFirstHero(asked));
    messages.push_back(TellGodLevel(asked));
    OfferFirstPurchase(asked, messages);
    std::move(welfare.begin(), welfare.end(), std::back_inserter(messages));
    return messages;
}

namespace ask = C2S_MESSAGE_TYPE;
constexpr ServerAnswer answers[] = {
    On<ask::RECHARGE_MONEY_QUERY, HoldBack<S2C_MESSAGE_TYPE::RECHARGE_MONEY_QUERY_ERROR>>(),
    On<ask::BATTLE_SERVER_RECHARGE_QUERY, HoldBack<S2C_MESSAGE_TYPE::BATTLE_SERVER_RECHARGE_QUERY>>(),
    On<ask::RECHARGE_GET_REWARD_INFO, TellBought<S2C_MESSAGE_TYPE::RECHARGE_GET_REWARD_INFO>>(),
    On<ask::RECHARGE_GET_REWARD, TellBought<S2C_MESSAGE_TYPE::RECHARGE_GET_REWARD>>(),
    On<ask::RECHARGE_QUERY_INVENTORY_RELEASE, DeliverPaid>(),
    On<ask::BATTLE_RECHARGE_QUERY_INVENTORY_RELEASE, DeliverPaid>(),
};

// The player's wishes for a gift, which can't be bought yet.
constexpr int32_t defaults[] = {ask::GVE_SHOP_DAILY_CHOOSE};

}  // namespace

namespace server_features {
extern const ServerFeature recharge{
    .answers = answers, .after_login = TellAfterLogin, .after_return = DeliverPaid, .defaults = defaults};
}  // namespace server_features

}  // namespace game
