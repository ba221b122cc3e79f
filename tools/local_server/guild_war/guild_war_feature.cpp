#include <algorithm>
#include <chrono>
#include <map>
#include <optional>
#include <vector>

#include "config/managers/lobby/guild_war_routes.h"
#include "config/records/guild.h"
#include "net/messages/account.h"
#include "net/messages/guild_war.h"
#include "net/messages/items.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/guild_war/refusals.h"
#include "tools/local_server/guild_war/war_muster.h"
#include "tools/local_server/guild_war/war_watch.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/heroes/price.h"

// Requests about the war of guilds: what players see of it, and their orders. The rules are in war_rules.h.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

const GuildConfigVO& TableOf(const GameService& service) {
    return service.tables.Get<GuildConfigVO>();
}

// ---- orders

// Free revivals that the player has left in this phase.
int32_t FreeRevivalsOf(const GuildConfigVO& table, const War& war, int32_t player) {
    int32_t left = table.team_resurrection_num;
    for (const WarTeam& team : war.teams) {
        if (team.info.session_id == player) left -= team.Squad().use_revive_times;
    }
    return std::max(left, 0);
}

// Whether the player isn't sending orders too fast. Each order reads and writes the whole war.
bool MayOrder(const Asked& asked) {
    return asked.service.Allows("order teams", asked.player, 10, std::chrono::milliseconds(300));
}

// Sends teams to a city. Those that are there or on their way are skipped, as a client whose answer was lost
// asks again.
Messages SendTeams(const Asked& asked, const C2S_GuildWarfareTeamAllMovement& wanted) {
    const int32_t city = wanted.mobile_city_id;
    if (!MayOrder(asked))
        return {Refuse(answer::GUILD_WAR_TEAM_OPERATION_MULTI_ERROR, refused::TooManyOrders)};
    const Refused why_not = ActInWar(asked, [&](WarRules& rules, Player&) {
        const std::vector<int32_t>& indices = wanted.team_city_map.Keys();
        const auto is_his = [&](int32_t index) { return rules.Find(asked.player, index) != nullptr; };
        if (indices.empty() || !std::ranges::all_of(indices, is_his)) return refused::NoSuchTeam;
        Refused refused = Refused::No;
        bool has_gone = false;
        for (const auto& [index, stands_in] : wanted.team_city_map) {
            WarTeam* team = rules.Find(asked.player, index);
            const std::vector<int32_t>& route = team->Squad().route_list;
            const bool comes = !route.empty() && route.back() == city;
            if (comes || team->IsIn(city)) continue;
            const Refused why_stays =
                team->IsIn(stands_in) ? rules.WhyNotSend(*team, city) : refused::TeamIsBusy;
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

// Lets a team arrive at once, for a price. Costs nothing if it has arrived already.
Refused HurryUp(const GuildConfigVO& table, WarRules& rules, WarTeam& team, int32_t agreed, Player& self) {
    constexpr int64_t patience = 1000;  // the clock of his client may be a little behind
    if (!team.Is(GuildWarTeamStatus::Travelling)) return Refused::No;
    const std::optional<int32_t> cost =
        GuildWarRoutes::GetSpeedUpCost(table, team.Squad().revive_time, rules.Time() + patience);
    if (!cost) return refused::NotForSale;
    if (*cost > agreed) return refused::DearerThanSeen;
    const Price price{.resources = {{.type = table.team_speed_up[0].type, .count = *cost}}};
    if (!price.TakeFrom(self)) return refused::TooDear;
    rules.ArriveNow(team);
    return Refused::No;
}
Refused Revive(const GuildConfigVO& table, WarRules& rules, WarTeam& team, int32_t agreed, Player& self) {
    if (!team.Is(GuildWarTeamStatus::Reviving)) return Refused::No;
    if (FreeRevivalsOf(table, rules.Now(), self.id) == 0) {
        const Price price = Price::Of({}, table.team_cost_item);
        if (!price.items.empty() && price.items.front().count > agreed) return refused::DearerThanSeen;
        if (!price.TakeFrom(self)) return refused::TooDear;
    }
    rules.ReviveNow(team);
    return Refused::No;
}

Messages Operate(const Asked& asked, const C2S_GuildWarfareTeamOperation& wanted) {
    const GuildConfigVO& table = TableOf(asked.service);
    if (!MayOrder(asked)) return {Refuse(answer::GUILD_WAR_TEAM_OPERATION_ERROR, refused::TooManyOrders)};
    S2C_GuildWarfarePlayerTeamInfo info;
    int32_t free_revivals = 0;
    const Refused why_not = ActInWar(asked, [&](WarRules& rules, Player& self) {
        WarTeam* team = rules.Find(asked.player, wanted.index);
        if (!team) return refused::NoSuchTeam;
        if (!rules.IsOn()) return refused::NoFightNow;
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
    const WarMoment moment = WarWatch::Of(asked).Moment();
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
    const WarMoment moment = WarWatch::Of(asked).Moment();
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
    const War* war = CurrentWar(asked);
    if (!war) return {Refuse(answer::GUILD_WAR_GET_INFO_ERROR, refused::HasNoGuild)};
    return {Say(answer::GUILD_WAR_GET_INFO, PhaseInfoOf(asked, *war))};
}

// Sends the map. From now on the player is told of changes, until he leaves the screen or the game.
Messages ShowMap(const Asked& asked) {
    WarWatch& watch = WarWatch::Of(asked);
    const int64_t told_until = watch.Moment().ends;
    const War* war = CurrentWar(asked);
    if (!war) {
        watch.watchers.erase(asked.player);
        return {Refuse(answer::GUILD_WAR_PREPARE_INFO_ERROR, refused::HasNoGuild)};
    }
    if (watch.watchers.empty()) watch.told_until = told_until;
    watch.watchers[asked.player] = GuildOf(asked);
    return MapOf(asked, *war);
}
// Stops telling the player of changes. Also called when he comes into the game anew.
Messages Leave(const Asked& asked) {
    WarWatch::Of(asked).watchers.erase(asked.player);
    return {};
}

Messages TellTeams(const Asked& asked, const C2S_IntArrHolder& wanted) {
    const War* war = CurrentWar(asked);
    if (!war) return {};
    Messages messages;
    for (const WarTeam& team : war->teams) {
        if (team.info.session_id == asked.player &&
            std::ranges::count(wanted.int_arr, team.info.team_index) > 0)
            messages.push_back(Say(answer::GUILD_WAR_TEAM_UPDATE, team.info));
    }
    return messages;
}

Messages TellCity(const Asked& asked, const C2S_IntHolder& wanted) {
    const War* known = CurrentWar(asked);
    const WarCity* city = known ? known->FindCity(wanted.int_value) : nullptr;
    if (!city)
        return {Refuse(answer::GUILD_WAR_CITY_INFO_ERROR, known ? refused::NoWayThere : refused::HasNoGuild)};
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

// The guild's page says how the war stands, and asks for nothing while it's open.
void TellGuilds(GameService& service) {
    WarWatch& watch = WarWatch::Of(service.For(0));
    const int64_t now = watch.Moment().ends, before = std::exchange(watch.guilds_know_until, now);
    if (before == now || before == 0) return;
    const Guilds all = service.For(0).players.Find(guilds);
    for (const int32_t player : service.Online()) {
        if (all.Of(player)) TellMember(service, player);
    }
}

void Go(GameService& service) {
    TellGuilds(service);
    if (!KeepWarsGoing(service)) return;
    const std::map<int32_t, int32_t> watchers = WarWatch::Of(service.For(0)).watchers;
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
extern const ServerFeature guild_war{.answers = answers, .after_login = Leave, .tick = Go};
}

}  // namespace game
