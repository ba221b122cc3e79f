#include <algorithm>
#include <utility>

#include "base/serialization/own_records.h"
#include "config/managers/lookup.h"
#include "config/records/events.h"
#include "engine/core/text.h"
#include "net/messages/items.h"
#include "net/messages/pvp.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/heroes/battle_setup.h"
#include "tools/local_server/heroes/price.h"
#include "tools/local_server/mail/mailbox.h"
#include "tools/local_server/pvp/refusals.h"
#include "tools/local_server/pvp/team_run.h"

// Runs of duels in teams: rewards depend on the victories, and the third defeat ends a run. One run a week is
// free, others cost a ticket.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t ticket = 100470;  // an item

struct TeamRun {
    int64_t week = 0;
    S2C_PVP2V2Info info;

    static const tolvi::RecordType Type;
};
RECORD(TeamRun, week, info);
constexpr Kept<TeamRun> run{"team_run"};

void BeginWeek(TeamRun& run) {
    const int64_t week = Calendar::ThisWeek();
    if (std::exchange(run.week, week) != week) run.info = {.total_win_times = run.info.total_win_times};
}

// The first row is for no victories, and has no reward.
const tolvi::RowMap<int32_t, PVP2V2AwardVO>& Awards(const Asked& asked) {
    return asked.service.tables.Get<EventConfigVO>().pvp_2v2_award;
}
bool IsOver(const Asked& asked, const S2C_PVP2V2Info& info) {
    const EventConfigVO& events = asked.service.tables.Get<EventConfigVO>();
    const auto last = static_cast<int32_t>(Awards(asked).Count()) - 1;
    return info.lose_times >= events.pvp_2v2_lose_num || info.win_times >= last;
}

bool CanTake(const S2C_PVP2V2Info& info, int32_t victories) {
    return victories >= 1 && std::max(info.win_times, info.twice_win_times) >= victories &&
           !Has(info.received_award_ids, victories);
}

// What was won in an earlier week, and not taken.
Goods RestOf(const Asked& asked, const TeamRun& last) {
    Goods rest;
    if (last.week == Calendar::ThisWeek()) return rest;
    for (const auto& [victories, award] : Awards(asked)) {
        if (CanTake(last.info, victories)) AddUp(rest, GoodsOf(award.resource, award.item_reward));
    }
    return rest;
}
bool IsDue(const Goods& rest) {
    return !rest.resources.empty() || !rest.items.empty();
}

// The player's run of this week, to change it. With the first change the rest of the last one comes by mail.
TeamRun& RunIn(const Asked& asked, Changes& all) {
    TeamRun& own = all.Of(asked.player, run);
    if (const Goods rest = RestOf(asked, own); IsDue(rest)) {
        all.Of(asked.player, mailbox)
            .Put({.mail_id = engine::Concat("duels-", own.week),
                  .title = "PVP_2V2_MAIL_TITLE",
                  .content = "PVP_2V2_MAIL",
                  .resources = rest.resources,
                  .item_rewards = rest.items});
        asked.service.Tell(asked.player, NewMail());
    }
    BeginWeek(own);
    return own;
}

S2C_PVP2V2Info RunOf(const Asked& asked) {
    TeamRun own = asked.players.Find(asked.player, run);
    BeginWeek(own);
    const BattleSetup setup = BattleSetup::Of(asked, GameMode::pvp_nvn);
    for (const BattleSetup::Hero& hero : setup.Fighters(setup.heroes.size())) {
        if (std::ranges::find(setup.bans, hero.id) == setup.bans.end())
            own.info.selected_heroes.push_back(hero.id);
    }
    return own.info;
}
Messages Tell(const Asked& asked) {
    return {Say(answer::PVP_2V2_INFO, RunOf(asked))};
}

Messages Join(const Asked& asked) {
    bool is_over = false;
    asked.players.Change([&](Changes& all) {
        TeamRun& own = RunIn(asked, all);
        is_over = IsOver(asked, own.info);
        own.info.joined = own.info.joined || !is_over;
    });
    if (is_over) return {Refuse(answer::PVP_2V2_JOIN_ERROR, refused::RunIsOver)};
    return {Say(answer::PVP_2V2_JOIN, RunOf(asked))};
}

// Begins another run for a ticket. The rewards of the last one can still be taken.
Messages Renew(const Asked& asked) {
    const Price price{.resources = {}, .items = {{.id = ticket, .count = 1}}};
    bool is_paid = false;
    asked.players.Change([&](Changes& all) {
        TeamRun& own = RunIn(asked, all);
        is_paid = IsOver(asked, own.info) && price.TakeFrom(all.Of(asked.player));
        if (!is_paid) return;
        S2C_PVP2V2Info& info = own.info;
        info = {.joined = true,
                .use_tickets = true,
                .twice_win_times = std::max(info.twice_win_times, info.win_times),
                .received_award_ids = std::move(info.received_award_ids),
                .total_win_times = info.total_win_times};
    });
    if (!is_paid) return {Refuse(answer::PVP_2V2_REFRESH_ERROR, refused::TooDear)};
    return {Say(answer::PACKAGE_BASE_SYNC, asked.Self().items), Say(answer::PVP_2V2_REFRESH, RunOf(asked))};
}

Messages Receive(const Asked& asked, const C2S_IntHolder& wanted) {
    const int32_t victories = wanted.int_value;
    const PVP2V2AwardVO* award = Awards(asked).Find(victories);
    Messages messages;
    asked.players.Change([&](Changes& all) {
        S2C_PVP2V2Info& info = RunIn(asked, all).info;
        if (!award || !CanTake(info, victories)) return;
        info.received_award_ids.push_back(victories);
        const Goods goods = GoodsOf(award->resource, award->item_reward);
        messages = Players::Give(all.Of(asked.player), goods.resources, goods.items);
    });
    if (messages.empty()) return {Refuse(answer::PVP_2V2_RECEIVE_AWARD_ERROR, refused::NothingWonYet)};
    messages.push_back(Say(answer::PVP_2V2_RECEIVE_AWARD, RunOf(asked)));
    return messages;
}

// Begins a new week for all to whom the last one still owes something.
void SendRest(GameService& service) {
    const Asked asked = service.For(0);
    std::vector<int32_t> owed = asked.players.Ids();
    std::erase_if(owed,
                  [&](int32_t player) { return !IsDue(RestOf(asked, *asked.players.See(player, run))); });
    asked.players.Change([&](Changes& all) {
        for (const int32_t player : owed) RunIn(service.For(player), all);
    });
}

Messages TellOthers(const Asked& asked, const C2S_IntArrHolder& wanted) {
    constexpr size_t most = 500;  // nobody has so many friends
    S2C_PVP2V2Infos all;
    if (wanted.int_arr.size() > most) return {};
    for (const int32_t player : wanted.int_arr) {
        TeamRun own = asked.players.Find(player, run);
        BeginWeek(own);
        all.session_id_to_info[player] = {.win_times = own.info.win_times, .joined = own.info.joined};
    }
    return {Say(answer::PVP_2V2_FRIEND_INFOS, all)};
}

constexpr ServerAnswer team_run_answers[] = {
    On<ask::PVP_2V2_INFO, Tell>(),
    On<ask::PVP_2V2_JOIN, Join>(),
    On<ask::PVP_2V2_REFRESH, Renew>(),
    On<ask::PVP_2V2_RECEIVE_AWARD, Receive>(),
    On<ask::PVP_2V2_FRIEND_INFOS, TellOthers>(),
};

}  // namespace

bool HasEndedRun(const Asked& asked) {
    TeamRun own = asked.players.Find(asked.player, run);
    BeginWeek(own);
    return IsOver(asked, own.info);
}

void CountForRun(const Asked& asked, Changes& all, bool is_won) {
    TeamRun& own = RunIn(asked, all);
    if (IsOver(asked, own.info)) return;
    own.info.joined = true;  // for invited players the free run begins here
    ++(is_won ? own.info.win_times : own.info.lose_times);
    if (is_won) ++own.info.total_win_times;
}

namespace server_features {
extern const ServerFeature team_run{.answers = team_run_answers, .tick = [](GameService& service) {
                                        service.DoOnceIn(Calendar::ThisWeek(), "send the rest of runs",
                                                         [&] { SendRest(service); });
                                    }};
}

}  // namespace game
