/*
 * Answers the client's requests about hero souls: showing, refining, locking, opening, purifying
 * and ranking them, and also buying items from the exchange table. Requests that change a soul go
 * through With, which hands the saved souls and the player to the request's own step and turns its
 * result into a refusal or a list of messages. Such a step checks first, then takes the price if
 * there is one, and changes the soul last, so that a refused request neither costs nor alters
 * anything it was after. The other requests build their answers from copies. A table at the end
 * ties request types to these functions.
 */
#include <algorithm>
#include <bit>
#include <functional>

#include "config/constants/red_dot_type.h"
#include "config/managers/lookup.h"
#include "config/records/shop.h"
#include "net/messages/account.h"
#include "net/messages/heroes.h"
#include "net/messages/items.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/heroes/price.h"
#include "tools/local_server/heroes/refusals.h"
#include "tools/local_server/heroes/souls.h"
#include "tools/local_server/homes/homes.h"
#include "tools/local_server/people.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/system_settings.h"

namespace game {

// Works on a copy of the saved souls, so whatever State() fills in while looking isn't stored from
// here. The result has exactly one message, which With relies on when it takes the front one.
Messages TellSoulMarks(const Asked& asked) {
    // Hero and slot are packed into one number: hero 12 with slot 3 gives 12 * 100 + 3 = 1203.
    // Slots must stay below 100, or they would run into the next hero's numbers.
    constexpr int32_t slots = 100;
    const Player self = asked.Self();
    S2C_HeroSoul all = asked.players.Find(asked.player, souls_of_heroes);
    S2C_RedDotSpecific marks;
    for (const int32_t hero : self.heroes.gve_card_package.Keys()) {
        // The first slot without a soul ends the search, so a hero's slots have to follow each
        // other from 0 without gaps.
        for (int32_t slot = 0;; ++slot) {
            const OwnSoul soul(asked.service.tables, self, all, hero, slot);
            if (!soul.IsThere()) break;
            if (soul.IsOpen() && soul.State().buffs.empty())
                marks.lower_dot_info.push_back(hero * slots + slot);
        }
    }
    // The message goes out even when nothing is marked, with has_red at 0, so the client also
    // learns that the last dot is gone.
    marks.has_red = marks.lower_dot_info.empty() ? 0 : 1;
    return {Say(S2C_MESSAGE_TYPE::RED_DOT_PUSH,
                {.operate_reddot_map = {{static_cast<int32_t>(RedDotType::HERO_SOUL), marks}}})};
}

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// A missing setting gives a default Price, so callers needn't test the pointer themselves.
Price PriceOf(const SystemVO* setting) {
    return setting ? Price::Of(setting->resource, setting->item_rewards) : Price();
}

// Does something with an open soul. What the player has left is sent before the answer.
template <class Act>
Messages With(const Asked& asked, int32_t hero, int32_t slot, Reply<S2C_Lobby_Error> refused,
              const Act& act) {
    Messages messages;
    // Stands until act gives its own result, so a hero or slot that isn't there is refused with
    // this reason when the callback returns early.
    Refused why_not = refused::NoSuchHero;
    asked.players.Change(asked.player, souls_of_heroes, [&](S2C_HeroSoul& all, Player& player) {
        const OwnSoul soul(asked.service.tables, player, all, hero, slot);
        if (!soul.IsThere()) return;
        Messages told;
        why_not = act(soul, player, told);
        // Messages stay empty on a refusal. What act has put into told is dropped, and the reason
        // alone is sent.
        if (why_not != Refused::No) return;
        // Built after act has run, so that the character and items show what is left once the
        // price is paid.
        messages = {Say(answer::UPDATE_USER_DATA, player.character),
                    Say(answer::PACKAGE_BASE_SYNC, player.items)};
        messages.insert(messages.end(), told.begin(), told.end());
    });
    if (why_not != Refused::No) return {Refuse(refused, why_not)};
    // Has to wait until Change is done, as TellSoulMarks looks up the player and his souls anew.
    // The marks then stand before the user data, the items and the answer itself.
    messages.insert(messages.begin(), TellSoulMarks(asked).front());
    return messages;
}

Messages TellSouls(const Asked& asked) {
    S2C_HeroSoul souls = asked.players.Find(asked.player, souls_of_heroes);
    // Set on the copy that is sent and not written back.
    souls.is_unlock = true;
    return {Say(answer::HERO_SOUL_INFO, souls)};
}

Messages RefineSoul(const Asked& asked, const C2S_HeroSoulRefine& wanted) {
    const auto refine = [&](const OwnSoul& soul, Player& player, Messages& told) {
        if (!soul.IsOpen()) return refused::SoulIsClosed;
        // The locks come from this request, not from the lock_info that KeepPlaces has saved.
        const int32_t kept = soul.KeptOf(wanted.locks);
        const int32_t open = soul.State().unlock;
        // If open is 0b0011 and both places are kept, there is nothing left to draw, and the
        // player mustn't pay for it. With kept at 0b0001 the second place is still drawn. When no
        // place is open yet, both numbers are 0 and the first condition lets the request pass.
        if (open != 0 && kept == open) return refused::NothingToRefine;

        const CardConfigVO& cards = asked.service.tables.Get<CardConfigVO>();
        const HeroSoulItemVO* prop = cards.hero_soul_item.Find(wanted.pro_item_id);
        // An id of 0 means that no extra item is used. Another id must be in the table.
        if (wanted.pro_item_id != 0 && !prop) return refused::NoSuchItem;
        Price price = PriceOf(Setting(asked.service.tables, SYSTEMCONFIG_ID::HERO_SOUL_REFINE_COST));
        const Price for_one =
            PriceOf(Setting(asked.service.tables, SYSTEMCONFIG_ID::HERO_SOUL_LOCK_BUFF_COST));
        // One bit stands for one kept place, so 0b0101 counts as 2. With a lock cost of 3 items,
        // that adds 6 to the price.
        const int32_t kept_places = std::popcount(static_cast<uint32_t>(kept));
        if (kept_places > 0 && !for_one.items.empty())
            price.items.push_back({.id = for_one.items[0].id, .count = for_one.items[0].count * kept_places});
        if (prop) price.items.push_back({.id = prop->id, .count = 1});
        // The basic cost, the locks and the extra item are gathered into one price first, so a
        // single check decides before anything is drawn.
        if (!price.TakeFrom(player)) return refused::TooDear;

        // The extra item brings its own odds, which replace the usual ones. Without it the first
        // score row decides, with separate odds for draws where something is kept.
        const HeroSoulScore* usual = RowAt(cards.hero_soul_score, 0);
        const std::vector<int32_t>& odds =
            prop ? prop->probability
                 : FieldOf(usual, kept == 0 ? &HeroSoulScore::quality : &HeroSoulScore::lock_quality);
        const int32_t best = soul.Refine(kept, odds, asked.service.NextSeed());
        // The best place is told only if an extra item was used; otherwise pro_pos is -1.
        told = {Say(answer::HERO_SOUL_REFINE, {.hero_id = wanted.hero_id,
                                               .slot = wanted.slot,
                                               .pos = soul.State(),
                                               .pro_pos = prop ? best : -1})};
        return Refused::No;
    };
    return With(asked, wanted.hero_id, wanted.slot, answer::HERO_SOUL_REFINE_ERROR, refine);
}

Messages KeepPlaces(const Asked& asked, const C2S_HeroSoulLock& wanted) {
    const auto keep = [&](const OwnSoul& soul, Player&, Messages& told) {
        if (!soul.IsOpen()) return refused::SoulIsClosed;
        // Replaces the earlier locks as a whole, so a place that isn't in the request is no longer
        // locked.
        soul.State().lock_info = soul.KeptOf(wanted.locks);
        told = {Say(answer::HERO_SOUL_LOCK,
                    {.hero_id = wanted.hero_id, .slot = wanted.slot, .pos = soul.State(), .pro_pos = -1})};
        return Refused::No;
    };
    return With(asked, wanted.hero_id, wanted.slot, answer::HERO_SOUL_LOCK_ERROR, keep);
}

// Opens a place for a price, without the score that it needs. Places open in order.
Messages OpenPlace(const Asked& asked, const C2S_HeroSoulUnLock& wanted) {
    const auto open = [&](const OwnSoul& soul, Player& player, Messages& told) {
        const SystemVO* setting = Souls::SettingOf(asked.service.tables, wanted.pos);
        if (!soul.IsOpen()) return refused::SoulIsClosed;
        // SettingOf gives null for the first place and for places past the fourth, so this check
        // also keeps the shift below from getting a negative count. The soul's own trigger_num may
        // allow fewer places.
        if (!setting || setting->item_rewards.Empty() || wanted.pos >= soul.Row().trigger_num)
            return refused::PlaceIsClosed;
        // Looks at the place before and the wanted one together; 0b01 means that the former is
        // open and the latter closed. With unlock at 0b0011, place 2 gives 0b01 and may open,
        // place 3 gives 0b00 as it comes too early, and place 1 gives 0b11 as it's open already.
        const int32_t last_two = soul.State().unlock >> (wanted.pos - 1) & 0b11;
        if (last_two != 0b01) return refused::PlaceIsClosed;
        if (!Price::Of({}, setting->item_rewards).TakeFrom(player)) return refused::TooDear;
        soul.OpenPlace(wanted.pos);
        told = {Say(answer::HERO_SOUL_UNLOCK,
                    {.hero_id = wanted.hero_id, .slot = wanted.slot, .pos = soul.State(), .pro_pos = -1})};
        return Refused::No;
    };
    return With(asked, wanted.hero_id, wanted.slot, answer::HERO_SOUL_UNLOCK_ERROR, open);
}

// Opens a slot for a price, without the level that the hero needs. Slots open in order.
Messages OpenSlot(const Asked& asked, const C2S_HeroSoulUnLock& wanted) {
    const auto open = [&](const OwnSoul& soul, Player& player, Messages& told) {
        if (soul.IsOpen()) return refused::NotBetterYet;
        // The first slot has none before it. For the others it doesn't matter whether the slot
        // before was opened by level or by payment.
        if (wanted.slot > 0 && !soul.Before().IsOpen()) return refused::SoulIsClosed;
        if (!Price::Of({}, soul.Row().unlock_item_cost).TakeFrom(player)) return refused::TooDear;
        // Records a paid slot as its bit, so slot 2 adds 4. This must come before the answer is
        // built, which carries the hero's souls with the new bit.
        soul.OfHero().slot_unlock |= 1 << wanted.slot;
        told = {Say(answer::HERO_SOUL_SLOT_UNLOCK, {.hero_soul = soul.OfHero(), .hero_id = wanted.hero_id})};
        return Refused::No;
    };
    return With(asked, wanted.hero_id, wanted.slot, answer::HERO_SOUL_SLOT_UNLOCK_ERROR, open);
}

Messages PurifyBuff(const Asked& asked, const C2S_HeroSoulPurify& wanted) {
    // Buffs qualify from colour 4 upwards and while their score is below 1000: 999 can still be
    // raised, 1000 can't.
    constexpr int32_t red = 4, best_score = 1000;
    const auto purify = [&](const OwnSoul& soul, Player& player, Messages& told) {
        if (!soul.IsOpen()) return refused::SoulIsClosed;
        // A copy, used for the checks alone. Purify changes the saved buff, and State() is read
        // again for the answer.
        const S2C_HeroSoulBuff buff = ItemAt(soul.State().buffs, wanted.lock_pos);
        const HeroSoulBuffPool* pool = FirstWhere(
            asked.service.tables.Get<CardConfigVO>().hero_soul_buff_pool, &HeroSoulBuffPool::id, buff.id);
        if (!pool || pool->colour < red || buff.score >= best_score) return refused::NothingToRefine;
        if (!PriceOf(Setting(asked.service.tables, SYSTEMCONFIG_ID::HERO_SOUL_PURIFY_COST)).TakeFrom(player))
            return refused::TooDear;
        soul.Purify(wanted.lock_pos, asked.service.NextSeed());
        told = {Say(answer::HERO_SOUL_PURIFY, {.hero_id = wanted.hero_id,
                                               .slot = wanted.slot,
                                               .pos = soul.State(),
                                               .pro_pos = wanted.lock_pos})};
        return Refused::No;
    };
    return With(asked, wanted.hero_id, wanted.slot, answer::HERO_SOUL_PURIFY_ERROR, purify);
}

// ---- who has the best

Messages TellRanks(const Asked& asked, const C2S_HeroSoulRankListInfo& wanted) {
    // Saved players come first and the sample people after them. As the sort is stable, that order
    // also decides between equal scores.
    std::vector<int32_t> players = asked.players.Ids();
    for (const Person& person : People()) players.push_back(person.player.id);
    S2C_HeroSoulRankListInfo list;
    for (const int32_t id : players) {
        const int32_t score = Souls::ScoreOf(Souls::Of(asked, id, wanted.hero_id));
        // Players without a score for this hero are left out, so the asking player may be missing
        // from the list too.
        if (score == 0) continue;
        list.rank_list.push_back(Shown<S2C_HeroSoulRankPlayerInfo>(PageOf(asked, id)));
        list.rank_list.back().score = score;
    }
    std::ranges::stable_sort(list.rank_list, std::greater(), &S2C_HeroSoulRankPlayerInfo::score);
    // Searched after sorting, as the position gives the rank: index 2 becomes rank 3. If the
    // player isn't listed, self_info and self_ranking keep their defaults.
    const auto own = std::ranges::find(list.rank_list, asked.player, &S2C_HeroSoulRankPlayerInfo::session_id);
    if (own != list.rank_list.end()) {
        list.self_info = *own;
        list.self_ranking = static_cast<int32_t>(own - list.rank_list.begin()) + 1;
    }
    return {Say(answer::HERO_SOUL_PURIFY_RANK, list)};
}

Messages TellDetail(const Asked& asked, const C2S_HeroSoulDetailInfo& wanted) {
    const FoundPlayer player = asked.players.Find(wanted.session_id);
    if (!player || !player->heroes.gve_card_package.Has(wanted.hero_id))
        return {Refuse(answer::HERO_SOUL_PURIFY_DETAIL_ERROR, refused::NoSuchHero)};
    const S2C_OthersHomeHeroInfo shown = ShownHero(asked.service.For(wanted.session_id), wanted.hero_id);
    S2C_GetPlayerSoulRankInfo told{
        .hero_info = shown.hero_info, .hero_soul = shown.soul_info, .hero_wing_info = shown.wing_info};
    // Adds the slots that are open because of the hero's level, which aren't saved.
    S2C_HeroSoul all{.soul_map = {{wanted.hero_id, told.hero_soul}}};
    // slot_unlock has 32 bits, one for each slot. The bits are added to the answer alone, and the
    // shift is unsigned because slot 31 reaches the sign bit.
    for (int32_t slot = 0; slot < 32; ++slot) {
        if (OwnSoul(asked.service.tables, *player, all, wanted.hero_id, slot).IsOpen())
            told.hero_soul.slot_unlock |= static_cast<int32_t>(1U << slot);
    }
    return {Say(answer::HERO_SOUL_PURIFY_DETAIL, told)};
}

// ---- what it's done with

Messages BuyItems(const Asked& asked, const C2S_BuyItmes& wanted) {
    constexpr int32_t most_at_once = 10'000;
    const ExchangeConfigVo* offer =
        asked.service.tables.Get<ShopConfigVO>().exchange_config.Find(wanted.conf_id);
    // The count is checked before it multiplies anything: 0 would make the goods free, a negative
    // count would turn the price around, and the upper limit keeps the products down.
    if (!offer || wanted.buy_count < 1 || wanted.buy_count > most_at_once)
        return {Refuse(answer::BUY_ITEM_ERROR, refused::NoSuchItem)};
    Price price = Price::Of(offer->cost_resource, offer->cost_item);
    // The table has the price of one purchase, so a cost of 30 becomes 150 for a count of 5.
    for (S2C_UserResourcesVO& cost : price.resources) cost.count *= wanted.buy_count;
    for (S2C_ItemReward& cost : price.items) cost.count *= wanted.buy_count;
    const Goods goods = GoodsOf(offer->reward_resource, offer->reward_item, wanted.buy_count);
    Messages messages;
    asked.players.Change(asked.player, [&](Player& player) {
        if (!price.TakeFrom(player)) return;
        // Give's messages start the list, and the character and items follow once both the payment
        // and the goods are in them.
        messages = Players::Give(player, goods.resources, goods.items);
        messages.push_back(Say(answer::UPDATE_USER_DATA, player.character));
        messages.push_back(Say(answer::PACKAGE_BASE_SYNC, player.items));
        messages.push_back(Say(answer::BUY_ITEM));
    });
    // A completed purchase leaves at least three messages, so an empty list means that the price
    // couldn't be taken.
    if (messages.empty()) return {Refuse(answer::BUY_ITEM_ERROR, refused::TooDear)};
    return messages;
}

// A new request needs a row here to be answered by this feature.
constexpr ServerAnswer soul_answers[] = {
    On<ask::HERO_SOUL_INFO, TellSouls>(),
    On<ask::HERO_SOUL_REFINE, RefineSoul>(),
    On<ask::HERO_SOUL_LOCK, KeepPlaces>(),
    On<ask::HERO_SOUL_UNLOCK, OpenPlace>(),
    On<ask::HERO_SOUL_SLOT_UNLOCK, OpenSlot>(),
    On<ask::HERO_SOUL_PURIFY, PurifyBuff>(),
    On<ask::HERO_SOUL_PURIFY_RANK, TellRanks>(),
    On<ask::HERO_SOUL_PURIFY_DETAIL, TellDetail>(),
    On<ask::BUY_ITEM, BuyItems>(),
};

}  // namespace

namespace server_features {
// A const object at namespace scope is private to its source file by default; extern makes this
// one visible to others. The marks are sent unasked after login and return, as the client has no
// request for them in the table above.
extern const ServerFeature souls{
    .answers = soul_answers, .after_login = TellSoulMarks, .after_return = TellSoulMarks};
}

}  // namespace game
