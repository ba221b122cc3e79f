#include <algorithm>
#include <utility>

#include "base/serialization/own_records.h"
#include "base/utils.h"
#include "config/constants/resources.h"
#include "config/managers/levels/pvp_seasons.h"
#include "config/managers/lobby/pass_rules.h"
#include "config/managers/lookup.h"
#include "config/records/mode_campaigns.h"
#include "config/records/shop.h"
#include "engine/core/text.h"
#include "net/messages/account.h"
#include "net/messages/items_records.h"
#include "net/messages/recharge.h"
#include "tools/local_server/battle_pass/battle_pass.h"
#include "tools/local_server/battle_pass/refusals.h"
#include "tools/local_server/battles/battle_counts.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/price.h"
#include "tools/local_server/mail/mailbox.h"

namespace game {

RECORD(OwnPass, season, day, wins, info);

namespace {

const BattlePassConfigVO& Table(const Asked& asked) {
    return asked.service.tables.Get<BattlePassConfigVO>();
}

Goods TakeReward(const BattlePassConfigVO& table, S2C_BattlePassSimpleInfo& own, int32_t level,
                 bool is_senior) {
    PassRules::Take(own, level, is_senior);
    const BattlePassInfo& row = *RowAt(table.battlepass, level);
    if (!is_senior) return GoodsOf(row.resource_free, row.item_rewards_free);
    Goods goods = GoodsOf(row.resource_battlepass, row.item_rewards_battlepass);
    const ItemRewardConfigVO* hero = PassRules::ChosenHero(table, own);
    if (row.is_custom == 1 && hero) goods.items.push_back({.id = hero->id, .count = hero->count});
    return goods;
}
Goods TakeAllRewards(const BattlePassConfigVO& table, S2C_BattlePassSimpleInfo& own) {
    Goods all;
    for (int32_t level = 0; RowAt(table.battlepass, level); ++level) {
        for (const bool is_senior : {false, true}) {
            if (PassRules::CanTake(table, own, level, is_senior))
                AddUp(all, TakeReward(table, own, level, is_senior));
        }
    }
    return all;
}

// Sends what the player has earned on the pass of a season that is over, and hasn't taken.
void SendRest(const Asked& asked, Changes& all, OwnPass& pass) {
    if (!PassRules::ChosenHero(Table(asked), pass.info)) pass.info.self_selected_hero = 0;
    const Goods rest = TakeAllRewards(Table(asked), pass.info);
    if (rest.resources.empty() && rest.items.empty()) return;
    all.Of(asked.player, mailbox)
        .Put({.mail_id = engine::Concat("pass-", pass.season),
              .title = "PASS_MAIL_TITLE",
              .content = "PASS_MAIL",
              .resources = rest.resources,
              .item_rewards = rest.items});
    asked.service.Tell(asked.player, NewMail());
}

bool IsOfToday(const Asked& asked, const OwnPass& pass) {
    return pass.season >= PresentSeason(asked.service.tables) && pass.day == Calendar::Today();
}
// The player's pass: a new one in a new season. On a new day the crowns of the day are counted anew.
OwnPass& PassOf(const Asked& asked, Changes& all) {
    OwnPass& pass = all.Of(asked.player, own_pass);
    if (IsOfToday(asked, pass)) return pass;
    const int32_t season = PresentSeason(asked.service.tables);
    if (pass.season < season) {  // a later one: this clock is wrong, and the pass may be paid for
        SendRest(asked, all, pass);
        pass.info = OwnPass().info;
        pass.season = season;
    }
    pass.day = Calendar::Today();
    pass.info.every_day_exp = 0;
    return pass;
}

// The record for the client: its level and the end of the season are worked out from the rest.
S2C_BattlePassSimpleInfo Told(const Asked& asked, const OwnPass& pass) {
    S2C_BattlePassSimpleInfo info = pass.info;
    info.level = -1;  // levels count from 0
    for (const BattlePassInfo& level : Table(asked).battlepass) {
        info.level += level.exp_level_up <= info.exp ? 1 : 0;
    }
    const int64_t now = tolvi::Utils::GetCurrentSecond();
    const PvpSeason* season = SeasonAt(asked.service.tables.Get<PVPLevelCampaignConfigVO>().pvp_season, now);
    if (season) info.refresh_time = (now + TimeLeftOf(*season, now)) * 1000;
    return info;
}

// What a request may change. Either all of it is saved, or nothing.
struct Turn {
    const BattlePassConfigVO& table;
    S2C_BattlePassSimpleInfo& own;
    Player& player;
    Messages& told;
};
// Changes the pass, and answers with its new state or with the reason against it.
template <auto reply, auto refusal, auto change, class... Wanted>
Messages ChangePass(const Asked& asked, const Wanted&... wanted) {
    Refused why_not = Refused::No;
    Messages messages;
    S2C_BattlePassSimpleInfo info;
    asked.players.Change([&](Changes& all) {
        OwnPass& pass = PassOf(asked, all);
        why_not = change(Turn{Table(asked), pass.info, all.Of(asked.player), messages}, wanted...);
        info = Told(asked, pass);
    });
    if (why_not != Refused::No) return {Refuse(refusal, why_not)};
    messages.push_back(Say(reply, info));
    return messages;
}

// ---- what lies along the way

// A client whose answer was lost asks again. It's told that the player has the reward already.
Refused Receive(const Turn& turn, const C2S_BattlePassReceive& wanted) {
    const auto& [level, is_senior] = wanted;
    if (!RowAt(turn.table.battlepass, level)) return refused::NotEarnedYet;
    if (PassRules::IsTaken(turn.own, level, is_senior)) return Refused::No;
    if (is_senior && PassRules::NeedsHero(turn.table, turn.own, level)) return refused::HeroToBeChosen;
    if (!PassRules::CanTake(turn.table, turn.own, level, is_senior)) return refused::NotEarnedYet;
    const Goods goods = TakeReward(turn.table, turn.own, level, is_senior);
    turn.told = Players::Give(turn.player, goods.resources, goods.items);
    return Refused::No;
}

Refused ReceiveAll(const Turn& turn) {
    const Goods all = TakeAllRewards(turn.table, turn.own);
    if (!all.resources.empty() || !all.items.empty())
        turn.told = Players::Give(turn.player, all.resources, all.items);
    return Refused::No;
}

Messages ChooseHero(const Asked& asked, const C2S_BattlepassSelfSelectedHero& wanted) {
    S2C_BattlePassInfo told;
    asked.players.Change([&](Changes& all) {
        OwnPass& pass = PassOf(asked, all);
        S2C_BattlePassSimpleInfo& own = pass.info;
        const BattlePassConfigVO& table = Table(asked);
        const bool is_given = FirstWhere(table.battlepass, [&](const BattlePassInfo& level) {
            return level.is_custom == 1 && PassRules::IsTaken(own, level.index, true);
        });
        if (!is_given && RowAt(table.hero_id, wanted.index_id)) own.self_selected_hero = wanted.index_id;
        told.simple_info = Told(asked, pass);
    });
    return {Say(S2C_MESSAGE_TYPE::BATTLEPASS_UPDATE_INFO, told)};
}

// ---- what is bought

Refused BuyCrowns(const Turn& turn) {
    const BattlePassInfo* last = LastRow(turn.table.battlepass);
    if (!last || turn.own.exp >= last->exp_level_up) return refused::PassIsComplete;
    if (!Price::Of(turn.table.buy_exp_cost_resources, {}).TakeFrom(turn.player)) return refused::TooDear;
    turn.own.exp += turn.table.battlepass_exp;
    turn.told = {Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, turn.player.character)};
    return Refused::No;
}

// Buys a pass for resources. Passes that cost money are opened by OpenPass, once they are paid.
Messages BuyPass(const Asked& asked, const C2S_IntHolder& kind) {
    constexpr int32_t luxury = 2, for_resources = 2;
    const auto refuse = [](Refused why) {
        return Messages{Refuse(S2C_MESSAGE_TYPE::BATTLEPASS_BUY_ERROR, why)};
    };
    const BattlePassConfigVO& table = Table(asked);
    const std::string& product =
        kind.int_value == luxury ? table.buy_luxury_battlepass_cost : table.buy_battlepass_cost;
    const VipShopVO* row = asked.service.tables.Get<ShopConfigVO>().money.Find(product);
    if (!row || row->type != for_resources) return refuse(refused::NotPaid);
    if (HasPass(asked)) return refuse(refused::PassIsOpen);
    Messages messages;
    asked.players.Change([&](Changes& all) {
        Player& player = all.Of(asked.player);
        if (!Price::Of(row->need_resource, {}).TakeFrom(player)) return;
        const Goods goods = OpenPass(asked, all, *row);
        messages = Players::Give(player, goods.resources, goods.items);
    });
    if (messages.empty()) return refuse(refused::TooDear);
    messages.push_back(TellOpenPass(asked));
    return messages;
}

Messages TellPass(const Asked& asked) {
    OwnPass pass = asked.players.Find(asked.player, own_pass);
    if (!IsOfToday(asked, pass)) asked.players.Change([&](Changes& all) { pass = PassOf(asked, all); });
    return {Say(S2C_MESSAGE_TYPE::BATTLEPASS_INFO, {.simple_info = Told(asked, pass)})};
}

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
constexpr ServerAnswer answers[] = {
    On<ask::BATTLEPASS_INFO, TellPass>(),
    On<ask::BATTLEPASS_BUY, BuyPass>(),
    On<ask::BATTLEPASS_RECEIVE, ChangePass<answer::BATTLEPASS_RECEIVE, answer::BATTLEPASS_RECEIVE_ERROR,
                                           Receive, C2S_BattlePassReceive>>(),
    On<ask::BATTLEPASS_LEVEL_BUY,
       ChangePass<answer::BATTLEPASS_LEVEL_BUY, answer::BATTLEPASS_LEVEL_BUY_ERROR, BuyCrowns>>(),
    On<ask::BATTLEPASS_ONE_KEY_RECEIVE, ChangePass<answer::BATTLEPASS_ONE_KEY_RECEIVE,
                                                   answer::BATTLEPASS_ONE_KEY_RECEIVE_ERROR, ReceiveAll>>(),
    On<ask::BATTLEPASS_SELF_SELECTED_HERO, ChooseHero>(),
};

}  // namespace

bool BringCrowns(const Asked& asked, Changes& all) {
    const BattlePassConfigVO& table = Table(asked);
    const auto crowns_for = [&](int32_t source) {
        return int64_t{FieldOf(RowAt(table.battlepass_reward, source), &BattlepassReward::quest_reward_exp)};
    };
    constexpr int32_t victory = 0, first_victory = 1;  // of a day
    OwnPass& pass = PassOf(asked, all);
    const int64_t wins = all.Of(asked.player, battle_counts).Wins();
    if (wins <= pass.wins) return false;
    int32_t& today = pass.info.every_day_exp;
    const int64_t earned = (wins - std::exchange(pass.wins, wins)) * crowns_for(victory) +
                           (today == 0 ? crowns_for(first_victory) : 0);
    const auto counted =
        static_cast<int32_t>(std::clamp<int64_t>(table.every_day_exp_limit - today, 0, earned));
    today += counted;
    pass.info.exp += counted;
    return counted > 0;
}
void TellCrowns(const Asked& asked) {
    const OwnPass pass = asked.players.Find(asked.player, own_pass);
    asked.service.Tell(asked.player, Say(S2C_MESSAGE_TYPE::BATTLEPASS_PUSH, Told(asked, pass)));
}

bool IsPass(const Asked& asked, const std::string& product) {
    return !product.empty() && (product == Table(asked).buy_battlepass_cost ||
                                product == Table(asked).buy_luxury_battlepass_cost);
}
bool HasPass(const Asked& asked) {
    const OwnPass pass = asked.players.Find(asked.player, own_pass);
    return pass.info.is_senior && pass.season == PresentSeason(asked.service.tables);
}
Goods OpenPass(const Asked& asked, Changes& all, const VipShopVO& product) {
    PassOf(asked, all).info.is_senior = true;
    Goods goods = GoodsOf(Table(asked).battlepass_resources_reward, Table(asked).battlepass_item_reward);
    if (product.gouyu > 0) goods.resources.push_back({.type = Resource::jade, .count = product.gouyu});
    return goods;
}
Said TellOpenPass(const Asked& asked) {
    return Say(S2C_MESSAGE_TYPE::BATTLEPASS_BUY, Told(asked, asked.players.Find(asked.player, own_pass)));
}

namespace server_features {
extern const ServerFeature battle_pass{.answers = answers, .after_return = TellPass};
}

}  // namespace game
