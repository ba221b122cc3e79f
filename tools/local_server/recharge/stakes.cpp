#include "tools/local_server/recharge/stakes.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "base/serialization/own_records.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/lookup.h"
#include "config/records/shop.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/recharge/orders.h"
#include "tools/local_server/running_servers.h"

namespace game {

RECORD(Stake, battle_uid, server, cards, heroes, skill_card);

const VipCardShopVO* CardOf(const ShopConfigVO& shop, const std::string& product) {
    for (const auto& [id, card] : shop.vip_shop) {
        if (card.pay_id == product || card.first_pay_id == product) return &card;
    }
    return nullptr;
}

std::vector<int32_t> CardKindsOf(const Asked& asked) {
    const ShopConfigVO& shop = asked.service.tables.Get<ShopConfigVO>();
    const Orders own = asked.players.Find(asked.player, orders);
    std::vector<int32_t> kinds;
    for (const std::string& product : own.bought.Keys()) {
        const VipCardShopVO* card = CardOf(shop, product);
        if (card && card->day != 0) kinds.insert(kinds.end(), card->vip_type.begin(), card->vip_type.end());
    }
    return kinds;
}

std::vector<D2D_PlayerActionsVO> LastingCardsOf(const Asked& asked) {
    const ShopConfigVO& shop = asked.service.tables.Get<ShopConfigVO>();
    const Orders own = asked.players.Find(asked.player, orders);
    std::vector<int32_t> command = {static_cast<int32_t>(FrameSyncActionType::buy_vip)};
    for (const std::string& product : own.bought.Keys()) {
        const VipCardShopVO* card = CardOf(shop, product);
        if (card && card->day != 0) command.push_back(card->id);
    }
    if (command.size() < 2) return {};
    return {{.session_id = asked.player, .cmds = {.args = std::move(command)}}};
}

Stake& StakeIn(Changes& all, int32_t player, const std::string& battle_uid) {
    Stake& own = all.Of(player, stake);
    if (own.battle_uid != battle_uid) own = {.battle_uid = battle_uid, .server = ServerIn()};
    return own;
}

void ForgetStake(const Asked& asked) {
    if (asked.players.Find(asked.player, stake).battle_uid.empty()) return;
    asked.players.Change(asked.player, stake, [](Stake& own, Player&) { own = {}; });
}

Messages GiveBack(const Asked& asked) {
    const auto known = asked.players.See(asked.player, stake);
    const Room* room = asked.service.rooms.Of(asked.player);
    Messages messages;
    if (known->battle_uid.empty() || (room && room->battle_uid == known->battle_uid)) return messages;
    if (IsOtherServer(known->server)) return messages;  // where the battle may still go on
    asked.players.Change([&](Changes& all) {
        const Stake own = std::exchange(all.Of(asked.player, stake), {});
        Orders& bought = all.Of(asked.player, orders);
        bought.cards.insert(bought.cards.end(), own.cards.begin(), own.cards.end());
        bought.heroes.insert(bought.heroes.end(), own.heroes.begin(), own.heroes.end());
        const S2C_ItemReward card{.id = own.skill_card, .count = 1};
        if (card.id != 0) messages = Players::Give(all.Of(asked.player), {}, {&card, 1});
    });
    return messages;
}

void PlayCards(const Asked& asked) {
    RoomService& rooms = asked.service.rooms;
    Room* room = rooms.Of(asked.player);
    if (!room || !rooms.relay.Plays(asked.player)) return;
    GiveBack(asked);  // he may not have signed in since
    if (!room->kind->has_cards) return;
    const ShopConfigVO& shop = asked.service.tables.Get<ShopConfigVO>();
    asked.players.Change([&](Changes& changes) {
        Orders& all = changes.Of(asked.player, orders);
        const auto play = [&](FrameSyncActionType code, std::vector<int32_t> cards) {
            if (cards.empty()) return;
            cards.insert(cards.begin(), static_cast<int32_t>(code));
            rooms.relay.TakeOwn(asked.player, {.args = std::move(cards)});
        };
        const bool begins = !std::exchange(room->Find(asked.player)->has_played_cards, true);
        std::vector<int32_t> had, lasting;  // prices are higher for cards that he has bought before
        for (const std::string& product : all.bought.Keys()) {
            const VipCardShopVO* card = CardOf(shop, product);
            if (!card) continue;
            had.push_back(card->id);
            if (card->day != 0) lasting.push_back(card->id);
        }
        std::vector<int32_t> cards = std::exchange(all.cards, {});
        std::vector<int32_t> heroes;
        if (room->kind->has_first_hero) heroes = std::exchange(all.heroes, {});
        if (!cards.empty() || !heroes.empty()) {
            Stake& own = StakeIn(changes, asked.player, room->battle_uid);
            std::ranges::remove_copy_if(cards, std::back_inserter(own.cards),
                                        [&](int32_t card) { return Has(lasting, card); });
            own.heroes.insert(own.heroes.end(), heroes.begin(), heroes.end());
        }
        for (const int32_t card : lasting) {
            if (begins && !Has(cards, card)) cards.push_back(card);
        }
        play(FrameSyncActionType::bought_vip, had);
        play(FrameSyncActionType::buy_vip, std::move(cards));
        play(FrameSyncActionType::buy_first_charge, std::move(heroes));
    });
}

}  // namespace game
