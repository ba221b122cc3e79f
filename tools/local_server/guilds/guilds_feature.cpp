#include <algorithm>
#include <chrono>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "base/utils.h"
#include "config/constants/system_config_id.h"
#include "config/managers/lobby/guild_rules.h"
#include "config/records/guild.h"
#include "config/records/shop.h"
#include "net/messages/account.h"
#include "net/messages/guild.h"
#include "net/messages/pvp.h"
#include "tools/local_server/battles/battle_counts.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/guilds/guild_profile.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/guilds/refusals.h"
#include "tools/local_server/gve/level_records.h"
#include "tools/local_server/heroes/price.h"
#include "tools/local_server/names.h"
#include "tools/local_server/people.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/social/ties.h"

// Requests of players who look for a guild, found one, join or leave. Those of leaders are in
// guild_leaders_feature.cpp.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// ---- lists

std::vector<S2C_GuildSimpleInfo> Listed(const Asked& asked) {
    const Guilds all = asked.players.Find(guilds);
    std::vector<S2C_GuildSimpleInfo> list;
    for (const GuildRecord* guild : all.List()) list.push_back(SimpleInfoOf(asked, all, *guild));
    return list;
}

template <class Worth>
void SortBy(std::vector<S2C_GuildSimpleInfo>& list, Worth worth) {
    std::ranges::stable_sort(list, std::greater(), worth);
}

// Cuts a page out of the list. It contains the cursor of the next page, or 0 at the end.
template <class Page>
Page CutPage(const std::vector<S2C_GuildSimpleInfo>& list, int32_t cursor) {
    constexpr size_t rows = 50;
    const size_t first = std::min(static_cast<size_t>(std::max(cursor, 0)), list.size());
    const size_t end = std::min(first + rows, list.size());
    Page page{.current_index = end < list.size() ? static_cast<int32_t>(end) : 0};
    for (size_t i = first; i < end; ++i) page.guild_infos.push_back(list[i]);
    return page;
}

Messages ListGuilds(const Asked& asked, const C2S_GetGuildList& wanted) {
    constexpr int32_t by_members = 2, by_level = 5;  // others: by strength
    std::vector<S2C_GuildSimpleInfo> list = Listed(asked);
    SortBy(list, &S2C_GuildSimpleInfo::fight_power);
    if (wanted.sort_type == by_members) SortBy(list, &S2C_GuildSimpleInfo::member_count);
    if (wanted.sort_type == by_level) SortBy(list, &S2C_GuildSimpleInfo::level);
    return {Say(answer::GUILD_GET_GUILD_LIST, CutPage<S2C_GetGuildList>(list, wanted.current_index))};
}

Messages FindGuilds(const Asked& asked, const C2S_FindGuild& wanted) {
    const std::string& text = wanted.guild_id_or_name;
    std::vector<S2C_GuildSimpleInfo> list = Listed(asked);
    std::erase_if(list, [&](const S2C_GuildSimpleInfo& guild) {
        return std::to_string(guild.guild_id) != text && !HasInName(guild.guild_name, text);
    });
    SortBy(list, &S2C_GuildSimpleInfo::fight_power);
    return {Say(answer::GUILD_FIND_GUILD_BY_ID_OR_NAME,
                CutPage<S2C_FindGuildByIdOrName>(list, wanted.current_index))};
}

S2C_GuildRankList RanksOf(const Asked& asked, int32_t page) {
    constexpr int64_t of_page = 20;
    std::vector<S2C_GuildSimpleInfo> list = Listed(asked);
    SortBy(list, &S2C_GuildSimpleInfo::fight_power);
    S2C_GuildRankList ranks{.total_count = static_cast<int32_t>(list.size())};
    const int64_t first = (int64_t{std::max(page, 1)} - 1) * of_page;
    for (int64_t place = first; place < std::min(first + of_page, std::ssize(list)); ++place)
        ranks.guild_infos.push_back(list[static_cast<size_t>(place)]);
    const Guilds all = asked.players.Find(guilds);
    if (const GuildRecord* own = all.Of(asked.player)) {
        const auto place = std::ranges::find(list, own->info.guild_id, &S2C_GuildSimpleInfo::guild_id);
        ranks.self_guild = *place;
        ranks.self_rank = static_cast<int32_t>(place - list.begin()) + 1;
    }
    return ranks;
}
Messages RankGuilds(const Asked& asked, const C2S_IntHolder& page) {
    return {Say(answer::RANK_GUILD_PVP, RanksOf(asked, page.int_value))};
}

Messages KeepSeen(const Asked& asked) {
    asked.players.Change(asked.player, guild_deeds, [&](GuildDeeds& deeds, Player&) {
        deeds.ranked_in = PresentSeason(asked.service.tables);
    });
    return {};
}

}  // namespace

Messages TellSeasonOfGuilds(const Asked& asked) {
    const int32_t season = PresentSeason(asked.service.tables);
    const int64_t seen = asked.players.Find(asked.player, guild_deeds).ranked_in;
    const S2C_GuildRankList ranks = seen == season ? S2C_GuildRankList() : RanksOf(asked, 1);
    if (ranks.self_rank == 0) return {};
    if (seen == 0 || seen > season) return KeepSeen(asked);  // once it was a week, which has a higher number
    return {Say(answer::GUILD_RANK_POPUP, {.pvp_season_rank = ranks.self_rank,
                                           .total_count = ranks.total_count,
                                           .last_season = season - 1,
                                           .guild_name = ranks.self_guild.guild_name})};
}

namespace {

Messages ListApplications(const Asked& asked) {
    const Guilds all = asked.players.Find(guilds);
    S2C_UserGetApplyGuildList list;
    for (const GuildApplication& one : all.applications) {
        const GuildRecord* guild = one.player == asked.player ? all.Find(one.guild) : nullptr;
        if (guild) list.guild_simple_info_array.push_back(SimpleInfoOf(asked, all, *guild));
    }
    return {Say(answer::GUILD_APPLY_GUILD_LIST, list)};
}

// ---- his own one

// Removes members who have deleted their account. If one was the leader, the next in rank becomes it.
void ForgetTheGone(const Asked& asked) {
    const Guilds known = asked.players.Find(guilds);
    const GuildRecord* own = known.Of(asked.player);
    if (!own) return;
    std::vector<int32_t> gone;
    for (const GuildSeat& seat : own->seats) {
        const FoundPlayer player = asked.players.Find(seat.player);
        if (!player || player->is_gone) gone.push_back(seat.player);
    }
    if (gone.empty()) return;
    asked.players.Change([&](Changes& changes) {
        GuildRecord* guild = changes.Of(guilds).OpenOf(asked.player);
        if (!guild) return;
        std::erase_if(guild->seats,
                      [&](const GuildSeat& seat) { return std::ranges::count(gone, seat.player) > 0; });
        if (guild->Find(guild->info.leader_id)) return;
        GuildSeat& next = *std::ranges::min_element(guild->seats, {}, &GuildSeat::title);
        next.title = static_cast<int32_t>(GuildTitle::Leader);
        guild->info.leader_id = next.player;
        guild->has_new_leader = true;
    });
    TellGuild(asked, own->info.guild_id);
}

Messages TellOwn(const Asked& asked) {
    ForgetTheGone(asked);
    return {Say(answer::GUILD_GET_GUILD_INFORMATION, GuildInformation(asked)), GuildDots(asked)};
}

int64_t LastSeen(const Asked& asked, int32_t player) {
    using std::chrono::duration_cast, std::chrono::milliseconds, std::chrono::minutes;
    if (const Person* sample = FindPerson(player))
        return tolvi::Utils::GetCurrentMillisecond() -
               duration_cast<milliseconds>(minutes(sample->minutes_away)).count();
    constexpr std::chrono::hours longest(24 * 7);
    const FoundPlayer member = asked.players.Find(player);
    if (member && member->character.invisible) {
        const int64_t hides_since = Players::KeptWith(*member, ties).hides_since;
        const int64_t at_first = tolvi::Utils::GetCurrentMillisecond() - milliseconds(longest).count();
        return hides_since != 0 ? hides_since : at_first;
    }
    const auto silence = std::min<GameService::Clock::duration>(asked.service.SilenceOf(player), longest);
    const int64_t heard =
        tolvi::Utils::GetCurrentMillisecond() - duration_cast<milliseconds>(silence).count();
    return std::max(heard, asked.players.Find(player, level_records).seen_at);  // before the server's start
}

}  // namespace

Messages ListMembers(const Asked& asked) {
    const Guilds all = asked.players.Find(guilds);
    S2C_GuildMembers list;
    if (const GuildRecord* own = all.Of(asked.player)) {
        for (const GuildSeat& seat : own->seats) {
            if (!asked.players.Find(seat.player)) continue;
            auto member = Shown<S2C_GuildMember>(PageOf(asked, seat.player));
            member.title = seat.title;
            member.online = static_cast<int32_t>(PresenceOf(asked.service, seat.player));
            member.offline_time = LastSeen(asked, seat.player);
            member.fight_power = int64_t{member.level} * member.level * 130;
            member.contribution = seat.contribution;
            member.week_contribution = seat.ContributionOfThisWeek();
            list.members.push_back(std::move(member));
        }
    }
    return {Say(answer::GUILD_MEMBERS, list)};
}

namespace {

// ---- coming

// Milliseconds until the player may join a guild again after leaving one.
int64_t WaitOf(const Asked& asked, int32_t player) {
    const int64_t pause = int64_t{asked.service.tables.Get<GuildConfigVO>().guild_leave_cd} * 1000;
    return asked.players.Find(player, guild_deeds).left + pause - tolvi::Utils::GetCurrentMillisecond();
}
Said RefuseForNow(Reply<S2C_Lobby_Error> reply, int64_t wait) {
    return Say(reply, {.error_code = static_cast<int32_t>(refused::LeftGuildLately),
                       .args = {std::to_string(wait)}});
}

// Whether the player and his best hero have the levels that the guild requires.
bool IsWanted(const GuildConfigVO& table, const std::vector<int32_t>& rules, const Player& player) {
    int32_t best_hero = 0;
    for (const auto& [id, hero] : player.heroes.gve_card_package)
        best_hero = std::max(best_hero, hero.level + 1);
    constexpr int32_t of_player = 1;
    return std::ranges::all_of(rules, [&](int32_t id) {
        const GuildRestrictions* rule = RowAt(table.guild_restrictions, id - 1);
        return !rule || (rule->type == of_player ? player.character.level : best_hero) >= rule->num;
    });
}

// What sample players will do soon: apply to a new guild, or decide on a player's application.
struct GuildErrands {
    struct Errand {
        GameService::Clock::time_point due;
        int32_t player = 0, guild = 0;
    };
    std::vector<Errand> all;
};

void DecideLater(GameService& service, int32_t player, int32_t guild) {
    constexpr std::chrono::seconds pause(3);
    service.Remember<GuildErrands>().all.push_back({service.Now() + pause, player, guild});
}
// Lets the sample players who are in the game and have no guild apply to a new one.
void SendApplicants(GameService& service, int32_t guild) {
    auto due = service.Now();
    for (const Person& person : People()) {
        constexpr std::chrono::seconds pause(8);
        if (person.guild.empty() && person.minutes_away == 0)
            service.Remember<GuildErrands>().all.push_back({due += pause, person.player.id, guild});
    }
}

Refused WhyNotJoin(const Asked& asked, const Guilds& all, const GuildRecord* guild, const Player& player) {
    constexpr int32_t nobody = 3;
    if (!guild) return refused::NoSuchGuild;
    if (all.Of(player.id)) return refused::HasGuild;
    if (guild->info.join_condition == nobody) return refused::GuildIsClosed;
    if (std::ssize(guild->seats) >= PlacesOf(asked, *guild)) return refused::GuildIsFull;
    const GuildConfigVO& table = asked.service.tables.Get<GuildConfigVO>();
    return IsWanted(table, guild->info.guild_restrictions_ids, player) ? Refused::No
                                                                       : refused::GuildWantsMore;
}

// A repeated request gets the same answer, and makes no second application.
Messages Apply(const Asked& asked, const C2S_AskForJoinGuild& wanted) {
    constexpr int32_t everybody = 1;
    const Reply<S2C_Lobby_Error> error = answer::GUILD_APPLY_JOIN_GUILD_ERROR;
    const Said done = Say(answer::GUILD_APPLY_JOIN_GUILD, {.int_value = wanted.guild_id});
    const Guilds before = asked.players.Find(guilds);
    const GuildRecord* own = before.Of(asked.player);
    if (own && own->info.guild_id == wanted.guild_id) {
        TellMember(asked.service, asked.player);
        return {done};
    }
    if (const int64_t wait = WaitOf(asked, asked.player); wait > 0) return {RefuseForNow(error, wait)};
    const Player self = asked.Self();
    Refused why_not = Refused::No;
    bool has_joined = false;
    asked.players.Change([&](Changes& changes) {
        Guilds& all = changes.Of(guilds);
        const GuildRecord* guild = all.Find(wanted.guild_id);
        why_not = WhyNotJoin(asked, all, guild, self);
        if (why_not != Refused::No) return;
        has_joined = guild->info.join_condition == everybody;
        if (has_joined) {
            all.Join(*all.Open(wanted.guild_id), asked.player);
        } else if (!all.HasApplied(asked.player, wanted.guild_id)) {
            all.applications.push_back({asked.player, wanted.guild_id});
        }
    });
    if (why_not != Refused::No) return {Refuse(error, why_not)};
    const Guilds now = asked.players.Find(guilds);
    if (IsSample(now.Find(wanted.guild_id)->info.leader_id) && !has_joined)
        DecideLater(asked.service, asked.player, wanted.guild_id);
    TellGuild(asked, wanted.guild_id);
    return {done};
}

Messages TakeBack(const Asked& asked, const C2S_AskForJoinGuild& wanted) {
    asked.players.Change([&](Changes& changes) {
        std::erase(changes.Of(guilds).applications, GuildApplication{asked.player, wanted.guild_id});
    });
    TellGuild(asked, wanted.guild_id);
    return {Say(answer::GUILD_CANCEL_JOIN_GUILD, {.int_value = wanted.guild_id})};
}

void RunErrands(GameService& service) {
    std::vector<GuildErrands::Errand>& all = service.Remember<GuildErrands>().all;
    while (true) {
        const auto due = std::ranges::find_if(
            all, [&](const GuildErrands::Errand& errand) { return errand.due <= service.Now(); });
        if (due == all.end()) return;
        const GuildErrands::Errand errand = *due;
        all.erase(due);
        const Asked his = service.For(errand.player);
        const Guilds known = his.players.Find(guilds);
        if (IsSample(errand.player) && !known.HasApplied(errand.player, errand.guild)) {
            if (known.Find(errand.guild) && !known.Of(errand.player)) Apply(his, {.guild_id = errand.guild});
            continue;
        }
        const Player player = his.Self();
        bool has_joined = false;
        his.players.Change([&](Changes& changes) {
            Guilds& guilds_now = changes.Of(guilds);
            if (!guilds_now.HasApplied(errand.player, errand.guild)) return;
            std::erase(guilds_now.applications, GuildApplication{errand.player, errand.guild});
            has_joined = WhyNotJoin(his, guilds_now, guilds_now.Find(errand.guild), player) == Refused::No;
            if (has_joined) guilds_now.Join(*guilds_now.Open(errand.guild), errand.player);
        });
        if (has_joined) TellGuild(his, errand.guild);
    }
}

Messages TellNews(const Asked& asked) {
    Messages messages = TellSeasonOfGuilds(asked);
    messages.push_back(GuildDots(asked));
    return messages;
}
// He may have lost his guild meanwhile, or be in one by now.
Messages TellAgain(const Asked& asked) {
    Messages messages = TellNews(asked);
    messages.push_back(Say(answer::GUILD_GET_GUILD_INFORMATION, GuildInformation(asked)));
    return messages;
}
// Decides on applications to guilds of sample players again, as the server may have ended before they did.
Messages Greet(const Asked& asked) {
    for (const GuildApplication& one : asked.players.Find(guilds).applications) {
        if (one.player != asked.player) continue;
        const Guilds all = asked.players.Find(guilds);
        const GuildRecord* guild = all.Find(one.guild);
        if (guild && IsSample(guild->info.leader_id)) DecideLater(asked.service, one.player, one.guild);
    }
    return TellNews(asked);
}

// ---- founding

Messages Found(const Asked& asked, const C2S_CreatGuild& wanted) {
    const Reply<S2C_Lobby_Error> error = answer::GUILD_CREATE_GUILD_ERROR;
    const GuildConfigVO& table = asked.service.tables.Get<GuildConfigVO>();
    const int32_t noble_level =
        GuildRules::NobleLevelOfFounders(asked.service.tables.Get<ShopConfigVO>().money_reward);
    const std::string name = NameIn(wanted.guild_name, longest_guild_name);
    const Guilds before = asked.players.Find(guilds);
    if (const GuildRecord* own = before.Of(asked.player)) {
        // The guild exists: the answer to the first request was lost.
        const bool is_same = own->info.guild_name == name && own->info.leader_id == asked.player;
        TellMember(asked.service, asked.player);
        if (is_same) return {Say(answer::GUILD_CREATE_GUILD)};
        return {Refuse(error, refused::HasGuild)};
    }
    const Refused bad = WhyNotProfile(table, {.declare = wanted.guild_declare,
                                              .guild_icon = wanted.guild_icon,
                                              .join_condition = wanted.join_condition,
                                              .guild_restrictions_ids = wanted.guild_restrictions_ids});
    if (bad != Refused::No) return {Refuse(error, bad)};
    if (name.empty()) return {Refuse(error, refused::BadName)};
    if (asked.Self().character.peerage_info.peerage_level < noble_level)
        return {Refuse(error, refused::NotNobleForGuild)};
    if (const int64_t wait = WaitOf(asked, asked.player); wait > 0) return {RefuseForNow(error, wait)};

    Refused why_not = Refused::No;
    int32_t id = 0;
    asked.players.Change([&](Changes& changes) {
        Guilds& all = changes.Of(guilds);
        if (IsNameTaken(all, name)) {
            why_not = refused::GuildNameTaken;
        } else if (!Price::Of(table.create_guild_cost, {}).TakeFrom(changes.Of(asked.player))) {
            why_not = refused::TooDearForGuild;
        }
        if (why_not != Refused::No) return;
        constexpr int32_t first_id = 20'001;
        id = first_id + all.founded++;
        GuildRecord& guild = all.kept.emplace_back();
        guild.info = {.guild_id = id,
                      .guild_name = name,
                      .guild_declare = wanted.guild_declare,
                      .icon = wanted.guild_icon,
                      .level = 1,
                      .join_condition = wanted.join_condition,
                      .leader_id = asked.player,
                      .guild_restrictions_ids = wanted.guild_restrictions_ids};
        all.Join(guild, asked.player);
        guild.seats.front().title = static_cast<int32_t>(GuildTitle::Leader);
    });
    if (why_not != Refused::No) return {Refuse(error, why_not)};
    SendApplicants(asked.service, id);
    TellMember(asked.service, asked.player);
    return {Say(answer::UPDATE_USER_DATA, asked.Self().character), Say(answer::GUILD_CREATE_GUILD)};
}

// ---- leaving

// Leaving a guild that the player has left already is no error.
Messages Quit(const Asked& asked) {
    Refused why_not = Refused::No;
    int32_t id = 0;
    asked.players.Change([&](Changes& changes) {
        Guilds& all = changes.Of(guilds);
        const GuildRecord* own = all.Of(asked.player);
        if (!own) return;
        id = own->info.guild_id;
        if (own->info.leader_id == asked.player && own->seats.size() > 1) {
            why_not = refused::LeadersStay;
            return;
        }
        all.Leave(asked.player);
        changes.Of(asked.player, guild_deeds).left = tolvi::Utils::GetCurrentMillisecond();
    });
    if (why_not != Refused::No) return {Refuse(answer::GUILD_QUIT_GUILD_ERROR, why_not)};
    if (id != 0) TellGuild(asked, id);
    return {Say(answer::GUILD_QUIT_GUILD), GuildDots(asked)};
}

// ---- once a day

// What a signature brings. The guild counts only so much a day.
void Contribute(const GuildConfigVO& table, GuildRecord& guild, GuildSeat& seat) {
    constexpr int32_t of_signature = 20;
    seat.week_contribution = seat.ContributionOfThisWeek() + of_signature;
    seat.week = Calendar::ThisWeek();
    seat.contribution += of_signature;
    const int32_t most =
        FieldOf(RowAt(table.guild_info, guild.info.level - 1), &GuildInfo::guild_contribute_daily_limit);
    const int32_t counted = std::clamp(most - guild.day_contribution, 0, of_signature);
    guild.day_contribution += counted;
    guild.info.contribution += counted;
    // The highest level has no price.
    while (guild.info.level < static_cast<int32_t>(table.guild_info.Count())) {
        const int32_t needed =
            FieldOf(RowAt(table.guild_info, guild.info.level - 1), &GuildInfo::guild_level_up_cost);
        if (needed <= 0 || guild.info.contribution < needed) return;
        guild.info.contribution -= needed;
        ++guild.info.level;
    }
}

bool IsSampleOfToday(int32_t player) {
    constexpr int32_t day = 24 * 60;
    const Person* sample = FindPerson(player);
    return sample && sample->minutes_away < day;
}

// Signs for today. The first signature of a week also brings the reward of the guild's level. Sample players
// who have been in the game today sign with the first player of a day.
Messages Sign(const Asked& asked) {
    const GuildConfigVO& table = asked.service.tables.Get<GuildConfigVO>();
    Messages messages;
    int32_t id = 0;
    bool has_signed = false;
    asked.players.Change([&](Changes& changes) {
        Guilds& all = changes.Of(guilds);
        GuildRecord* own = all.OpenOf(asked.player);
        if (!own) return;
        id = own->info.guild_id;
        GuildDeeds& deeds = changes.Of(asked.player, guild_deeds);
        if (deeds.signed_on == Calendar::Today()) return;
        deeds.signed_on = Calendar::Today();
        const GuildInfo* level = RowAt(table.guild_info, own->info.level - 1);
        if (level) {
            Goods goods = GoodsOf(level->daily_resource_rewards, level->daily_item_rewards);
            if (deeds.rewarded_in != Calendar::ThisWeek()) {
                deeds.rewarded_in = Calendar::ThisWeek();
                AddUp(goods, GoodsOf(level->weekly_resource_rewards, level->weekly_item_rewards));
            }
            messages = Players::Give(changes.Of(asked.player), goods.resources, goods.items);
        }
        const bool is_first = std::exchange(own->day, Calendar::Today()) != Calendar::Today();
        if (is_first) own->day_contribution = 0;
        Contribute(table, *own, *own->Find(asked.player));
        for (GuildSeat& seat : own->seats) {
            if (is_first && IsSampleOfToday(seat.player)) Contribute(table, *own, seat);
        }
        has_signed = true;
    });
    if (id == 0) return {Refuse(answer::GUILD_SIGNIN_ERROR, refused::HasNoGuild)};
    if (has_signed) TellGuild(asked, id);  // its level may have risen
    messages.push_back(Say(answer::GUILD_SIGNIN, {.signed_ = true}));
    messages.push_back(GuildDots(asked));
    return messages;
}

constexpr ServerAnswer answers[] = {
    On<ask::GUILD_GET_GUILD_INFORMATION, TellOwn>(),
    On<ask::GUILD_GET_GUILD_LIST, ListGuilds>(),
    On<ask::GUILD_FIND_GUILD_BY_ID_OR_NAME, FindGuilds>(),
    On<ask::GUILD_CREAT_GUILD, Found>(),
    On<ask::GUILD_APPLY_JOIN_GUILD, Apply>(),
    On<ask::GUILD_CANCEL_JOIN_GUILD, TakeBack>(),
    On<ask::GUILD_QUIT_GUILD, Quit>(),
    On<ask::GUILD_SIGNIN, Sign>(),
    On<ask::GUILD_APPLY_GUILD_LIST, ListApplications>(),
    On<ask::GUILD_MEMBERS, ListMembers>(),
    On<ask::RANK_GUILD_PVP, RankGuilds>(),
    On<ask::GUILD_RANK_POPUP_CONFIRM, KeepSeen>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature guilds{
    .answers = answers, .after_login = Greet, .after_return = TellAgain, .tick = RunErrands};
}

}  // namespace game
