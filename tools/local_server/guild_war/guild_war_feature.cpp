#include <algorithm>
#include <chrono>
#include <functional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "config/managers/lobby/guild_war_routes.h"
#include "config/managers/lookup.h"
#include "config/records/guild.h"
#include "engine/core/text.h"
#include "net/messages/account.h"
#include "net/messages/items.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/guild_war/war_rules.h"
#include "tools/local_server/guild_war/war_squads.h"
#include "tools/local_server/guild_war/war_watch.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/guilds/sample_guilds.h"
#include "tools/local_server/heroes/price.h"
#include "tools/local_server/mail/mailbox.h"
#include "tools/local_server/refusals.h"
#include "tools/local_server/social/social.h"

// The war of guilds: who meets whom, what players are told, and what they order. How it goes stands in
// war_rules.h.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

const GuildConfigVO& TableOf(const GameService& service) {
    return service.tables.Get<GuildConfigVO>();
}

WarWatch& WatchOf(const Asked& asked) {
    WarWatch& watch = asked.service.Remember<WarWatch>();
    if (!std::exchange(watch.has_begun, true)) watch.wars = asked.players.Find(guild_wars).wars;
    return watch;
}

// 0: he has none.
int32_t GuildOf(const Asked& asked) {
    const Guilds all = asked.players.Find(guilds);
    const GuildRecord* own = all.Of(asked.player);
    return own ? own->info.guild_id : 0;
}

War* Find(std::vector<War>& wars, int64_t begins, int32_t guild) {
    const auto war = std::ranges::find_if(
        wars, [&](const War& one) { return one.begins == begins && one.HasGuild(guild); });
    return war == wars.end() ? nullptr : &*war;
}

// ---- who meets whom

// The guilds of players meet each other, and where there are too few of them, sample guilds of about their
// level.
std::vector<S2C_GuildWarfareGuildInfo> GroupOf(const Guilds& all, const GuildRecord& own,
                                               const WarMoment& moment, std::vector<War>& wars) {
    constexpr size_t size = 5;
    std::vector<const GuildRecord*> others;
    for (const GuildRecord* guild : all.List()) {
        const int32_t id = guild->info.guild_id;
        if (id != own.info.guild_id && !Find(wars, moment.fight_begins, id)) others.push_back(guild);
    }
    std::ranges::stable_sort(others, std::less(), [&](const GuildRecord* guild) {
        const bool has_players = !std::ranges::all_of(guild->seats, IsSample, &GuildSeat::player);
        return has_players ? -1 : std::abs(guild->info.level - own.info.level);
    });
    others.insert(others.begin(), &own);
    others.resize(std::min(others.size(), size));

    std::vector<S2C_GuildWarfareGuildInfo> group;
    for (const GuildRecord* guild : others) {
        const S2C_GuildInfo& info = guild->info;
        group.push_back({.guild_id = info.guild_id, .guild_name = info.guild_name, .icon = info.icon});
    }
    // Each phase they start from other cities.
    const int64_t phase = moment.fight_begins / (moment.fight_ends - moment.fight_begins);
    std::rotate(group.begin(), group.begin() + phase % std::ssize(group), group.end());
    return group;
}

int32_t PowerOf(const std::vector<S2C_ReadySquadInfo>& squads) {
    constexpr int32_t least = 1000;
    int64_t power = 0;
    for (const S2C_ReadySquadInfo& squad : squads) power += squad.fight_power;
    return std::max(static_cast<int32_t>(power / std::max<int64_t>(std::ssize(squads), 1)), least);
}

// ---- what those are told who look on

// Nobody sees a team without heroes.
S2C_GuildWarfarePlayerTeamInfo Gone(const WarTeam& team) {
    S2C_GuildWarfarePlayerTeamInfo info = team.info;
    info.ready_squad_info = {.team_status = static_cast<int32_t>(GuildWarTeamStatus::Resting)};
    return info;
}

Messages NewsOf(const War& before, const War& now) {
    Messages news;
    const auto same = [](const WarTeam& team) {
        return [&team](const WarTeam& other) {
            return std::tuple(other.info.guild_id, other.info.session_id, other.info.team_index) ==
                   std::tuple(team.info.guild_id, team.info.session_id, team.info.team_index);
        };
    };
    for (const WarTeam& team : now.teams) {
        const auto old = std::ranges::find_if(before.teams, same(team));
        if (team.info.guild_id != 0 && (old == before.teams.end() || old->info != team.info))
            news.push_back(Say(answer::GUILD_WAR_TEAM_UPDATE, team.info));
    }
    for (const WarTeam& team : before.teams) {
        if (std::ranges::none_of(now.teams, same(team)))
            news.push_back(Say(answer::GUILD_WAR_TEAM_UPDATE, Gone(team)));
    }
    for (size_t i = 0; i < std::min(before.cities.size(), now.cities.size()); ++i) {
        S2C_GuildWarfareGroupCityInfo old = before.cities[i].info;
        const S2C_GuildWarfareGroupCityInfo& city = now.cities[i].info;
        if (old == city) continue;
        old.battle_flag = city.battle_flag;
        news.push_back(old == city ? Say(answer::GUILD_WAR_CITY_BATTLE_FLAG_PUSH,
                                         {.city_id = city.city_id, .battle_flag = city.battle_flag})
                                   : Say(answer::GUILD_WAR_CITY_GROUP_PUSH, city));
    }
    for (size_t i = 0; i < std::min(before.guilds.size(), now.guilds.size()); ++i) {
        const S2C_GuildWarfareGuildInfo& guild = now.guilds[i];
        if (before.guilds[i].score != guild.score)
            news.push_back(Say(answer::GUILD_WAR_GUILD_SCORE_UPDATE,
                               {.guild_id = guild.guild_id, .score = guild.score}));
    }
    return news;
}

// This is how it stands now.
void Spread(const Asked& asked, War war) {
    WarWatch& watch = WatchOf(asked);
    War* known = Find(watch.wars, war.begins, war.guilds.front().guild_id);
    if (!known) return watch.wars.push_back(std::move(war));
    const Messages news = NewsOf(*known, war);
    *known = std::move(war);
    for (const auto& [player, guild] : watch.watchers) {
        if (!known->HasGuild(guild)) continue;
        for (const Said& message : news) asked.service.Tell(player, message);
    }
}

// ---- orders

// What he does in the war of his guild, with what it costs him. Who comes for the first time has teams there.
using Deed = std::function<Refused(WarRules& rules, Player& self)>;
Refused Act(const Asked& asked, const Deed& deed) {
    const Guilds all = asked.players.Find(guilds);
    const GuildRecord* own = all.Of(asked.player);
    if (!own) return Refused::HasNoGuild;
    const int32_t guild = own->info.guild_id;
    const GuildConfigVO& table = TableOf(asked.service);
    const int64_t now = WatchOf(asked).clock();
    const WarMoment moment = WarMoment::At(now);
    const std::vector<S2C_ReadySquadInfo> squads = SquadsOf(asked);
    Refused why_not = Refused::No;
    War after;
    asked.players.Change([&](Changes& changes) {
        std::vector<War>& wars = changes.Of(guild_wars).wars;
        std::erase_if(wars, [&](const War& war) { return war.is_told && war.begins != moment.fight_begins; });
        War* war = Find(wars, moment.fight_begins, guild);
        if (!war) {
            wars.push_back(WarRules::Begin(table, moment, GroupOf(all, *own, moment, wars), PowerOf(squads)));
            war = &wars.back();
        }
        WarRules rules(table, *war);
        rules.Advance(now);
        const WarTeam* first = war->FindTeam(asked.player, 0);
        if (first && first->info.guild_id != guild) rules.Disband(asked.player);
        if (!war->HasTeamsOf(asked.player)) rules.Join(guild, asked.player, squads);
        why_not = deed(rules, changes.Of(asked.player));
        after = *war;
    });
    Spread(asked, std::move(after));
    return why_not;
}

War Advanced(const Asked& asked, War war) {
    WarRules(TableOf(asked.service), war).Advance(WatchOf(asked).clock());
    return war;
}

// Where his guild fights now; null when he has none.
const War* Enter(const Asked& asked) {
    const int32_t guild = GuildOf(asked);
    if (guild == 0) return nullptr;
    WarWatch& watch = WatchOf(asked);
    const int64_t begins = WarMoment::At(watch.clock()).fight_begins;
    const War* known = Find(watch.wars, begins, guild);
    const WarTeam* first = known ? known->FindTeam(asked.player, 0) : nullptr;
    if (first && first->info.guild_id == guild) {
        Spread(asked, Advanced(asked, *known));
    } else {
        Act(asked, [](WarRules&, Player&) { return Refused::No; });
    }
    return Find(watch.wars, begins, guild);
}

// Those that he has left in this phase.
int32_t FreeRevivalsOf(const GuildConfigVO& table, const War& war, int32_t player) {
    int32_t left = table.team_resurrection_num;
    for (const WarTeam& team : war.teams) {
        if (team.info.session_id == player) left -= team.Squad().use_revive_times;
    }
    return std::max(left, 0);
}

// Teams that have gone there already, as after an answer that was lost, are passed over.
Messages SendTeams(const Asked& asked, const C2S_GuildWarfareTeamAllMovement& wanted) {
    const int32_t city = wanted.mobile_city_id;
    const Refused why_not = Act(asked, [&](WarRules& rules, Player&) {
        Refused refused = wanted.team_city_map.Empty() ? Refused::NoSuchTeam : Refused::No;
        bool has_gone = false;
        for (const auto& [index, stands_in] : wanted.team_city_map) {
            WarTeam* team = rules.Find(asked.player, index);
            if (!team) return Refused::NoSuchTeam;
            const std::vector<int32_t>& route = team->Squad().route_list;
            const bool comes = !route.empty() && route.back() == city;
            if (comes || team->IsIn(city)) continue;
            const Refused why_stays =
                team->IsIn(stands_in) ? rules.WhyNotSend(*team, city) : Refused::TeamIsBusy;
            if (why_stays == Refused::No) {
                rules.Send(*team, city);
                has_gone = true;
            } else {
                refused = why_stays;
            }
        }
        return has_gone ? Refused::No : refused;
    });
    if (why_not != Refused::No) return {Refuse(answer::GUILD_WAR_TEAM_OPERATION_MULTI_ERROR, why_not)};
    return {Say(answer::GUILD_WAR_TEAM_OPERATION_MULTI)};
}

// Where nothing is left to be done, nothing is paid.
Refused HurryUp(const GuildConfigVO& table, WarRules& rules, WarTeam& team, int32_t agreed, Player& self) {
    constexpr int64_t patience = 1000;  // the clock of his client may be a little behind
    if (!team.Is(GuildWarTeamStatus::Travelling)) return Refused::No;
    const std::optional<int32_t> cost =
        GuildWarRoutes::GetSpeedUpCost(table, team.Squad().revive_time, rules.Time() + patience);
    if (!cost) return Refused::NotForSale;
    if (*cost > agreed) return Refused::DearerThanSeen;
    const Price price{.resources = {{.type = table.team_speed_up[0].type, .count = *cost}}};
    if (!price.TakeFrom(self)) return Refused::TooDear;
    rules.ArriveNow(team);
    return Refused::No;
}
Refused Revive(const GuildConfigVO& table, WarRules& rules, WarTeam& team, int32_t agreed, Player& self) {
    if (!team.Is(GuildWarTeamStatus::Reviving)) return Refused::No;
    if (FreeRevivalsOf(table, rules.Now(), self.id) == 0) {
        const Price price = Price::Of({}, table.team_cost_item);
        if (!price.items.empty() && price.items.front().count > agreed) return Refused::DearerThanSeen;
        if (!price.TakeFrom(self)) return Refused::TooDear;
    }
    rules.ReviveNow(team);
    return Refused::No;
}

Messages Operate(const Asked& asked, const C2S_GuildWarfareTeamOperation& wanted) {
    const GuildConfigVO& table = TableOf(asked.service);
    S2C_GuildWarfarePlayerTeamInfo info;
    int32_t free_revivals = 0;
    const Refused why_not = Act(asked, [&](WarRules& rules, Player& self) {
        WarTeam* team = rules.Find(asked.player, wanted.index);
        if (!team) return Refused::NoSuchTeam;
        if (!rules.IsOn()) return Refused::NoFightNow;
        const bool revives = wanted.type == static_cast<int32_t>(GuildWarTeamOperationType::reborn);
        const Refused refused = (revives ? Revive : HurryUp)(table, rules, *team, wanted.expend_count, self);
        info = team->info;
        free_revivals = FreeRevivalsOf(table, rules.Now(), asked.player);
        return refused;
    });
    if (why_not != Refused::No) return {Refuse(answer::GUILD_WAR_TEAM_OPERATION_ERROR, why_not)};
    const Player self = asked.Self();
    return {Say(answer::UPDATE_USER_DATA, self.character), Say(answer::PACKAGE_BASE_SYNC, self.items),
            Say(answer::GUILD_WAR_PHASE_PARAMS_INFO, {.free_resurrection_times = free_revivals}),
            Say(answer::GUILD_WAR_TEAM_OPERATION, info)};
}

// ---- what players see

S2C_GuildWarfarePhaseInfo PhaseInfoOf(const Asked& asked, const War& war) {
    const WarMoment moment = WarMoment::At(WatchOf(asked).clock());
    const Guilds all = asked.players.Find(guilds);
    const GuildRecord* own = all.Of(asked.player);
    S2C_GuildWarfarePhaseInfo info{.qualification_flag = true,
                                   .guild_id = own ? own->info.guild_id : 0,
                                   .page_count = 1,
                                   .phase = static_cast<int32_t>(moment.phase),
                                   .guild_warfare_status = static_cast<int32_t>(moment.status),
                                   .open_time = moment.begins,
                                   .end_time = moment.ends,
                                   .show_end_time = moment.fight_begins,
                                   .cur_page = 1};
    std::vector<S2C_GuildWarfareInfo>& ranking =
        info.guild_warfare_info_list.emplace_back().guild_warfare_infos;
    for (const S2C_GuildWarfareGuildInfo& guild : war.Ranking()) {
        const GuildRecord* record = all.Find(guild.guild_id);
        ranking.push_back({.guild_id = guild.guild_id,
                           .guild_name = guild.guild_name,
                           .icon = guild.icon,
                           .level = record ? record->info.level : 1,
                           .fight_power = record ? FightPowerOf(asked.players, *record) : 0,
                           .rank_value = guild.score,
                           .ranking = static_cast<int32_t>(ranking.size()) + 1});
        if (guild.guild_id == info.guild_id) info.guild_warfare_info_myself = ranking.back();
    }
    return info;
}

Messages MapOf(const Asked& asked, const War& war) {
    const WarMoment moment = WarMoment::At(WatchOf(asked).clock());
    S2C_GuildWarfarePrepareInfo map{.guild_id = GuildOf(asked),
                                    .session_id = asked.player,
                                    .phase = static_cast<int32_t>(moment.phase),
                                    .qualification_flag = true,
                                    .guild_warfare_status = static_cast<int32_t>(moment.status),
                                    .open_time = moment.begins,
                                    .end_time = moment.ends,
                                    .guild_warfare_guild_infos = war.guilds};
    for (const WarCity& city : war.cities) map.guild_warfare_group_city_infos.push_back(city.info);
    Messages under_way;
    for (const WarTeam& team : war.teams) {
        if (team.info.session_id == asked.player) map.ready_squad_infos.push_back(team.Squad());
        if (team.Is(GuildWarTeamStatus::Travelling))
            under_way.push_back(Say(answer::GUILD_WAR_TEAM_UPDATE, team.info));
    }
    Messages messages = {
        Say(answer::GUILD_WAR_PREPARE_INFO, map),
        Say(answer::GUILD_WAR_PHASE_PARAMS_INFO,
            {.free_resurrection_times = FreeRevivalsOf(TableOf(asked.service), war, asked.player)})};
    std::ranges::move(under_way, std::back_inserter(messages));
    return messages;
}

Messages TellPhase(const Asked& asked) {
    const War* war = Enter(asked);
    if (!war) return {Refuse(answer::GUILD_WAR_GET_INFO_ERROR, Refused::HasNoGuild)};
    return {Say(answer::GUILD_WAR_GET_INFO, PhaseInfoOf(asked, *war))};
}

// From now on he is told what happens, until he says that he leaves, or is no longer in the game.
Messages ShowMap(const Asked& asked) {
    const War* war = Enter(asked);
    if (!war) return {Refuse(answer::GUILD_WAR_PREPARE_INFO_ERROR, Refused::HasNoGuild)};
    Messages map = MapOf(asked, *war);
    WarWatch& watch = WatchOf(asked);
    if (watch.watchers.empty()) watch.told_until = WarMoment::At(watch.clock()).ends;
    watch.watchers[asked.player] = GuildOf(asked);
    return map;
}
Messages Leave(const Asked& asked) {
    WatchOf(asked).watchers.erase(asked.player);
    return {};
}

Messages TellTeams(const Asked& asked, const C2S_IntArrHolder& wanted) {
    Messages messages;
    const War* war = Enter(asked);
    for (const int32_t index : wanted.int_arr) {
        if (const WarTeam* team = war ? war->FindTeam(asked.player, index) : nullptr)
            messages.push_back(Say(answer::GUILD_WAR_TEAM_UPDATE, team->info));
    }
    return messages;
}

Messages TellCity(const Asked& asked, const C2S_IntHolder& wanted) {
    const War* known = Enter(asked);
    const WarCity* city = known ? known->FindCity(wanted.int_value) : nullptr;
    if (!city)
        return {Refuse(answer::GUILD_WAR_CITY_INFO_ERROR, known ? Refused::NoWayThere : Refused::HasNoGuild)};
    S2C_GetGuildWarfareCityDetailsInfo details;
    S2C_GetGuildWarfareCityInfo& info = details.guild_warfare_city_info;
    info.protection_time = city->info.protection_time;
    War war = *known;
    const WarRules rules(TableOf(asked.service), war);
    for (const WarTeam& team : war.teams) {
        if (team.IsIn(wanted.int_value))
            ++(team.info.guild_id == city->info.guild_id ? info.defend_team_num : info.attack_team_num);
        if (team.info.session_id != asked.player || rules.WhyNotSend(team, wanted.int_value) != Refused::No)
            continue;
        details.team_reach_seconds[team.info.team_index] =
            static_cast<int32_t>(*rules.TimeTo(team, wanted.int_value) / 1000);
    }
    return {Say(answer::GUILD_WAR_CITY_INFO, details)};
}

Messages TellPowers(const Asked& asked) {
    return {Say(answer::GUILD_WAR_HERO_FIGHT, {.hero_fight_power = HeroPowersOf(asked)})};
}

// ---- the end of a phase

// What he gets whose guild has come to this place.
S2C_MailVO LetterOf(const GuildConfigVO& table, const War& war, const S2C_GuildWarfareGuildInfo& guild,
                    int32_t place) {
    const GuildWarRankRewardVO* reward = nullptr;
    for (const GuildWarRankRewardVO& row : table.guild_war_rank) {
        if (row.stage == war.phase && row.rank <= place) reward = &row;
    }
    const Goods goods = reward ? GoodsOf(reward->resource_rewards, reward->item_rewards) : Goods();
    return {.mail_id = engine::Concat("guild_war-", war.begins),
            .title = "GUILD_WAR_MAIL_TITLE",
            .content = engine::Concat("GUILD_WAR_MAIL_", war.phase),
            .resources = goods.resources,
            .item_rewards = goods.items,
            .attachment_list = {guild.guild_name, std::to_string(place), std::to_string(guild.score)}};
}

// Those who have sent a team, and are still in their guild.
std::set<int32_t> FightersOf(const Guilds& all, const War& war, int32_t guild) {
    std::set<int32_t> fighters;
    const GuildRecord* record = all.Find(guild);
    for (const WarTeam& team : war.teams) {
        if (team.info.guild_id == guild && team.has_marched && record && record->Find(team.info.session_id))
            fighters.insert(team.info.session_id);
    }
    return fighters;
}

// Once, also where several servers share the players.
void End(const Asked& asked, War& known) {
    known.is_told = true;
    const GuildConfigVO& table = TableOf(asked.service);
    const Guilds all = asked.players.Find(guilds);
    std::set<int32_t> told;
    War after;
    asked.players.Change([&](Changes& changes) {
        War* war = Find(changes.Of(guild_wars).wars, known.begins, known.guilds.front().guild_id);
        if (!war) return;
        WarRules(table, *war).Advance(war->ends);
        const std::vector<S2C_GuildWarfareGuildInfo> untold =
            std::exchange(war->is_told, true) ? std::vector<S2C_GuildWarfareGuildInfo>() : war->Ranking();
        after = *war;
        int32_t place = 0;
        for (const S2C_GuildWarfareGuildInfo& guild : untold) {
            const S2C_MailVO letter = LetterOf(table, *war, guild, ++place);
            for (const int32_t fighter : FightersOf(all, *war, guild.guild_id)) {
                changes.Of(fighter, mailbox).Put(letter);
                told.insert(fighter);
            }
        }
    });
    if (!after.guilds.empty()) Spread(asked, std::move(after));
    for (const int32_t fighter : told) asked.service.Tell(fighter, NewMail());
}

// ---- the time

// Who has left his guild, or was expelled, has no teams there any more.
void CallTheRoll(const Asked& asked) {
    WarWatch& watch = WatchOf(asked);
    const Guilds all = asked.players.Find(guilds);
    const auto is_in = [&](int32_t player, int32_t guild) {
        const GuildRecord* own = all.Of(player);
        return own && own->info.guild_id == guild;
    };
    std::erase_if(watch.watchers, [&](const auto& one) { return !is_in(one.first, one.second); });
    const std::vector<War> wars = watch.wars;
    for (const War& known : wars) {
        std::set<int32_t> strays;
        for (const WarTeam& team : known.teams) {
            if (team.IsOfPlayer() && !is_in(team.info.session_id, team.info.guild_id))
                strays.insert(team.info.session_id);
        }
        if (strays.empty() || known.is_told) continue;
        War after;
        asked.players.Change([&](Changes& changes) {
            War* war = Find(changes.Of(guild_wars).wars, known.begins, known.guilds.front().guild_id);
            if (!war) return;
            WarRules rules(TableOf(asked.service), *war);
            rules.Advance(watch.clock());
            for (const int32_t stray : strays) rules.Disband(stray);
            after = *war;
        });
        if (!after.guilds.empty()) Spread(asked, std::move(after));
    }
}

void Go(GameService& service) {
    constexpr std::chrono::milliseconds step(100);
    constexpr std::chrono::seconds roll_call(1);
    const Asked asked = service.For(0);
    WarWatch& watch = WatchOf(asked);
    if (service.Now() < watch.next_look) return;
    watch.next_look = service.Now() + step;
    const int64_t now = watch.clock();
    const WarMoment moment = WarMoment::At(now);
    for (size_t i = 0; i < watch.wars.size(); ++i) {
        if (now >= watch.wars[i].ends && !watch.wars[i].is_told) End(asked, watch.wars[i]);
    }
    std::erase_if(watch.wars,
                  [&](const War& war) { return war.is_told && war.begins != moment.fight_begins; });

    std::erase_if(watch.watchers, [&](const auto& one) { return !service.IsOnline(one.first); });
    if (watch.watchers.empty()) return;
    if (service.Now() >= watch.next_roll_call) {
        watch.next_roll_call = service.Now() + roll_call;
        CallTheRoll(asked);
    }
    const std::vector<War> wars = watch.wars;
    for (const War& war : wars) {
        const bool is_watched =
            std::ranges::any_of(watch.watchers, [&](const auto& one) { return war.HasGuild(one.second); });
        if (is_watched && !war.is_told) Spread(asked, Advanced(asked, war));
    }
    if (std::exchange(watch.told_until, moment.ends) == moment.ends) return;
    const std::map<int32_t, int32_t> watchers = watch.watchers;
    for (const auto& [player, guild] : watchers) {
        for (const Said& message : ShowMap(service.For(player))) service.Tell(player, message);
    }
}

constexpr ServerAnswer answers[] = {
    On<ask::GUILD_WAR_GET_INFO, TellPhase>(), On<ask::GUILD_WAR_PREPARE_INFO, ShowMap>(),
    On<ask::GUILD_WAR_EXIT_WATCH, Leave>(),   On<ask::GUILD_WAR_TEAM_OPERATION_MULTI, SendTeams>(),
    On<ask::GUILD_WAR_OPERATION, Operate>(),  On<ask::GUILD_WAR_TEAM_UPDATE, TellTeams>(),
    On<ask::GUILD_WAR_CITY_INFO, TellCity>(), On<ask::GUILD_WAR_HERO_FIGHT, TellPowers>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature guild_war{.answers = answers, .tick = Go};
}

}  // namespace game
