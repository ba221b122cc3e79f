#include "tools/local_server/guild_war/war_rules.h"

#include <algorithm>
#include <set>
#include <tuple>
#include <utility>

#include "config/managers/lobby/guild_war_routes.h"
#include "config/managers/lookup.h"
#include "tools/local_server/guild_war/refusals.h"

namespace game {

namespace {

using Status = GuildWarTeamStatus;

constexpr int64_t second = 1000;
constexpr int64_t duel_time = 10 * second;

void Put(WarTeam& team, Status status) {
    team.Squad().team_status = static_cast<int32_t>(status);
}

bool IsOfType(const GuildWarCityVO& city, GuildWarCityType type) {
    return city.city_type == static_cast<int32_t>(type);
}

// When the team does something by itself; 0 for never.
int64_t DueOf(const WarTeam& team) {
    if (team.Is(Status::Travelling) || team.Is(Status::Reviving)) return team.Squad().revive_time;
    return team.Is(Status::Fighting) ? 0 : team.thinks;
}

// How many guards a city has that belongs to nobody, and their power in percent.
std::pair<int32_t, int32_t> GuardsOf(const GuildWarCityVO& city) {
    if (IsOfType(city, GuildWarCityType::extre)) return {5, 150};
    return {1, 100};
}

S2C_ReadySquadInfo SquadOf(int32_t hero, int32_t power, int32_t stamina, int32_t city) {
    S2C_ReadySquadInfo squad{.team_hp = power,
                             .current_team_hp = power,
                             .fight_power = power,
                             .team_stamina = stamina,
                             .location_city_id = city,
                             .team_status = static_cast<int32_t>(Status::Resting)};
    if (hero > 0) squad.hero_map[hero] = power;
    return squad;
}

}  // namespace

// ---- the beginning

War WarRules::Begin(const GuildConfigVO& table, const WarMoment& moment,
                    std::vector<S2C_GuildWarfareGuildInfo> guilds, int32_t power) {
    constexpr int64_t last_luck = 2'147'483'645;
    War war{.phase = static_cast<int32_t>(std::min(moment.phase, GuildWarPhaseType::final)),
            .begins = moment.fight_begins,
            .ends = moment.fight_ends,
            .luck = (moment.fight_begins / second + guilds.front().guild_id) % last_luck + 1,
            .guilds = std::move(guilds)};
    for (const auto& [id, city] : table.guild_war_city) {
        const bool pays = city.time > 0 && city.produce_integral > 0;
        war.cities.push_back({.info = {.city_id = id}, .pays = pays ? war.begins + city.time * second : 0});
    }
    WarRules rules(table, war);
    auto guild = war.guilds.begin();
    for (const auto& [id, city] : table.guild_war_city) {
        if (!IsOfType(city, GuildWarCityType::main) || guild == war.guilds.end()) continue;
        for (WarCity& own : war.cities) {
            if (own.info.city_id == id || std::ranges::count(city.connected_city, own.info.city_id) > 0)
                own.info.guild_id = guild->guild_id;
        }
        int32_t number = 0;
        for (const GuildWarBotVO& robot : table.robot) {
            const int32_t least = ItemAt(robot.fighting_capacity, 0),
                          most = ItemAt(robot.fighting_capacity, 1);
            const int64_t own_power =
                int64_t{power} * (least + rules.Draw(std::max(most - least, 0) + 1)) / 100;
            war.teams.push_back(
                {.info = {.guild_id = guild->guild_id,
                          .session_id = --number,
                          .ready_squad_info = SquadOf(robot.hero_id, static_cast<int32_t>(own_power),
                                                      robot.physical_strength, id)},
                 .thinks = war.begins + rules.Draw(8) * second});
        }
        ++guild;
    }
    for (const WarCity& city : war.cities) {
        if (city.info.guild_id != 0) continue;
        const auto [count, percent] = GuardsOf(table.guild_war_city[city.info.city_id]);
        for (int32_t i = 0; i < count; ++i) {
            WarTeam& guard = war.teams.emplace_back();
            guard.info = {.session_id = -city.info.city_id,
                          .team_index = i,
                          .ready_squad_info = SquadOf(0, static_cast<int32_t>(int64_t{power} * percent / 100),
                                                      table.physical_strength_max, city.info.city_id)};
            Put(guard, Status::Guarding);
        }
    }
    return war;
}

void WarRules::Join(int32_t guild, int32_t player, const std::vector<S2C_ReadySquadInfo>& squads) {
    for (const S2C_ReadySquadInfo& squad : squads) {
        const auto index = static_cast<int32_t>(&squad - squads.data());
        WarTeam& team = war_.teams.emplace_back();
        team.info = {.guild_id = guild, .session_id = player, .team_index = index, .ready_squad_info = squad};
        team.Squad().location_city_id = MainCityOf(guild);
        Recover(team);
        const auto before = std::ranges::find_if(war_.disbanded, [&](const WarTeam& other) {
            return other.info.session_id == player && other.info.team_index == index;
        });
        if (before == war_.disbanded.end()) continue;
        team.Squad().use_revive_times = before->Squad().use_revive_times;
        if (IsOn()) Lose(team);
        war_.disbanded.erase(before);
    }
}
void WarRules::Disband(int32_t player) {
    const auto gone =
        std::stable_partition(war_.teams.begin(), war_.teams.end(),
                              [player](const WarTeam& team) { return team.info.session_id != player; });
    war_.disbanded.insert(war_.disbanded.end(), gone, war_.teams.end());
    war_.teams.erase(gone, war_.teams.end());
}

void WarRules::Replace(int32_t old, S2C_GuildWarfareGuildInfo guild) {
    for (WarCity& city : war_.cities) {
        if (city.info.guild_id == old) city.info.guild_id = guild.guild_id;
    }
    for (WarTeam& team : war_.teams) {
        if (team.info.guild_id == old) team.info.guild_id = guild.guild_id;
    }
    const auto place = std::ranges::find(war_.guilds, old, &S2C_GuildWarfareGuildInfo::guild_id);
    guild.score = place->score;
    *place = std::move(guild);
}

// ---- the time

void WarRules::Advance(int64_t now) {
    now = std::min(now, war_.ends);
    while (DoNext(now)) {
    }
    war_.time = std::max(war_.time, now);
    if (war_.time >= war_.ends) BreakOff();
}

void WarRules::BreakOff() {
    for (WarCity& city : war_.cities) {
        if (city.duel_ends != 0) EndDuel(city);  // the last one that counts
        city.info.battle_flag = false;
        city.duel_ends = city.wakes = 0;
    }
    for (WarTeam& team : war_.teams) {
        S2C_ReadySquadInfo& squad = team.Squad();
        const WarCity* place = war_.FindCity(squad.location_city_id);
        const bool is_at_home = place && place->info.guild_id == team.info.guild_id &&
                                !team.Is(Status::Travelling) && !team.Is(Status::Reviving);
        if (is_at_home && team.Is(Status::Fighting)) Put(team, Status::Guarding);
        if (is_at_home || team.info.guild_id == 0) continue;
        squad.location_city_id = MainCityOf(team.info.guild_id);
        squad.route_list.clear();
        Recover(team);
    }
}

bool WarRules::DoNext(int64_t now) {
    int64_t earliest = now + 1;
    WarCity* city = nullptr;
    int64_t WarCity::*clock = nullptr;
    for (WarCity& one : war_.cities) {
        for (int64_t WarCity::*its : {&WarCity::duel_ends, &WarCity::pays, &WarCity::wakes}) {
            if (one.*its <= 0 || one.*its >= earliest) continue;
            earliest = one.*its;
            city = &one;
            clock = its;
        }
    }
    WarTeam* team = nullptr;
    for (WarTeam& one : war_.teams) {
        if (DueOf(one) <= 0 || DueOf(one) >= earliest) continue;
        earliest = DueOf(one);
        team = &one;
    }
    if (earliest > now) return false;
    war_.time = std::max(war_.time, earliest);

    if (team && team->Is(Status::Travelling)) {
        Arrive(*team);
    } else if (team && team->Is(Status::Reviving)) {
        Recover(*team);
        if (!team->IsOfPlayer()) team->thinks = war_.time + (2 + Draw(7)) * second;
    } else if (team) {
        Think(*team);
    } else if (clock == &WarCity::duel_ends) {
        EndDuel(*city);
    } else if (clock == &WarCity::wakes) {
        LookAround(*city);
    } else {
        const GuildWarCityVO& row = table_.guild_war_city[city->info.city_id];
        AddScore(city->info.guild_id, row.produce_integral);
        city->pays = earliest + std::max(row.time, 1) * second;
    }
    return true;
}

int32_t WarRules::Draw(int32_t count) {
    war_.luck = war_.luck * 48'271 % 2'147'483'647;
    return static_cast<int32_t>(war_.luck % count);
}

void WarRules::AddScore(int32_t guild, int32_t points) {
    const auto own = std::ranges::find(war_.guilds, guild, &S2C_GuildWarfareGuildInfo::guild_id);
    if (own != war_.guilds.end()) own->score += points;
}

// ---- who is where

int32_t WarRules::MainCityOf(int32_t guild) const {
    for (const WarCity& city : war_.cities) {
        if (city.info.guild_id == guild &&
            IsOfType(table_.guild_war_city[city.info.city_id], GuildWarCityType::main))
            return city.info.city_id;
    }
    return 0;
}
int32_t WarRules::CountOf(int32_t guild, int32_t city) const {
    return static_cast<int32_t>(std::ranges::count_if(war_.teams, [&](const WarTeam& team) {
        const std::vector<int32_t>& route = team.Squad().route_list;
        const bool comes = team.Is(Status::Travelling) && !route.empty() && route.back() == city;
        return team.info.guild_id == guild && (comes || team.IsIn(city));
    }));
}
// Whether the guild can send no more teams there. Its main city has no limit.
bool WarRules::IsFull(int32_t guild, int32_t city) const {
    const GuildWarCityVO& row = table_.guild_war_city[city];
    return !IsOfType(row, GuildWarCityType::main) && CountOf(guild, city) >= row.team_max;
}
WarCity& WarRules::CityOf(const WarTeam& team) {
    return *const_cast<WarCity*>(war_.FindCity(team.Squad().location_city_id));
}

// ---- ways

WarRules::Ways WarRules::WaysOf(const WarTeam& team) const {
    Ways ways;
    std::set<std::tuple<int64_t, int32_t, int32_t>> open = {{0, team.Squad().location_city_id, 0}};
    while (!open.empty()) {
        const auto [time, city, before] = *open.begin();
        open.erase(open.begin());
        if (!ways.emplace(city, Step{time, before}).second) continue;
        for (const int32_t next : table_.guild_war_city[city].connected_city) {
            const WarCity* there = war_.FindCity(next);
            const bool is_closed = !there || (there->info.guild_id != team.info.guild_id &&
                                              IsOfType(table_.guild_war_city[next], GuildWarCityType::main));
            const std::optional<int64_t> leg = GuildWarRoutes::GetLegTime(table_, city, next);
            if (leg && !is_closed) open.emplace(time + *leg, next, city);
        }
    }
    return ways;
}

std::optional<int64_t> WarRules::TimeTo(const WarTeam& team, int32_t city) const {
    const Ways ways = WaysOf(team);
    const auto way = ways.find(city);
    return way == ways.end() ? std::nullopt : std::optional(way->second.time);
}

Refused WarRules::WhyNotSend(const WarTeam& team, int32_t city) const {
    if (!IsOn()) return refused::NoFightNow;
    if (!team.Is(Status::Guarding) && !team.Is(Status::Waiting) && !team.Is(Status::Resting))
        return refused::TeamIsBusy;
    if (team.Squad().location_city_id == city || !TimeTo(team, city)) return refused::NoWayThere;
    return IsFull(team.info.guild_id, city) ? refused::CityIsFull : Refused::No;
}

void WarRules::Send(WarTeam& team, int32_t city) {
    March(team, WaysOf(team), city);
}
void WarRules::March(WarTeam& team, const Ways& ways, int32_t city) {
    S2C_ReadySquadInfo& squad = team.Squad();
    squad.revive_time = war_.time + ways.at(city).time;
    squad.route_list.clear();
    for (; city != 0; city = ways.at(city).before) squad.route_list.push_back(city);
    std::ranges::reverse(squad.route_list);
    Put(team, Status::Travelling);
    team.has_marched = true;
}

void WarRules::ArriveNow(WarTeam& team) {
    if (team.Is(Status::Travelling)) Arrive(team);
}
void WarRules::Arrive(WarTeam& team) {
    S2C_ReadySquadInfo& squad = team.Squad();
    squad.location_city_id = squad.route_list.back();
    squad.route_list.clear();
    squad.revive_time = 0;
    team.came = war_.time;
    team.thinks = team.IsOfPlayer() ? 0 : war_.time + (10 + Draw(21)) * second;
    WarCity& city = CityOf(team);
    if (IsOfType(table_.guild_war_city[city.info.city_id], GuildWarCityType::main)) return Recover(team);
    Put(team, city.info.guild_id == team.info.guild_id ? Status::Guarding : Status::Waiting);
    LookAround(city);
}

void WarRules::ReviveNow(WarTeam& team) {
    if (!team.Is(Status::Reviving)) return;
    Recover(team);
    ++team.Squad().use_revive_times;
}
void WarRules::Recover(WarTeam& team) const {
    S2C_ReadySquadInfo& squad = team.Squad();
    squad.revive_time = 0;
    squad.current_team_hp = squad.team_hp;
    squad.team_stamina = table_.physical_strength_max;
    Put(team, Status::Resting);
}

// ---- fights

// Begins the next duel in a city, with the attacker and the guard who came first.
void WarRules::LookAround(WarCity& city) {
    if (city.duel_ends != 0) return;
    WarTeam *attacker = nullptr, *guard = nullptr;
    for (WarTeam& team : war_.teams) {
        if (!team.IsIn(city.info.city_id)) continue;
        WarTeam*& first = team.Is(Status::Waiting) ? attacker : guard;
        if (!first || team.came < first->came) first = &team;
    }
    city.info.battle_flag = false;
    city.wakes = 0;
    if (!attacker) return;
    if (city.info.protection_time > war_.time) {
        city.wakes = city.info.protection_time;
    } else if (!guard) {
        Take(city, attacker->info.guild_id);
    } else {
        Put(*attacker, Status::Fighting);
        Put(*guard, Status::Fighting);
        city.info.battle_flag = true;
        city.duel_ends = war_.time + duel_time;
    }
}

void WarRules::Take(WarCity& city, int32_t guild) {
    const GuildWarCityVO& row = table_.guild_war_city[city.info.city_id];
    city.info.guild_id = guild;
    city.info.protection_time = war_.time + row.protection_time * second;
    AddScore(guild, row.get_integral);
    for (WarTeam& team : war_.teams) {
        if (team.IsIn(city.info.city_id) && team.info.guild_id == guild) Put(team, Status::Guarding);
    }
    LookAround(city);  // others may still wait
}

// The stronger team wins. What counts is the power and the stamina that it has left, and luck changes that by
// a tenth.
void WarRules::EndDuel(WarCity& city) {
    city.duel_ends = 0;
    WarTeam *attacker = nullptr, *guard = nullptr;
    for (WarTeam& team : war_.teams) {
        if (!team.IsIn(city.info.city_id) || !team.Is(Status::Fighting)) continue;
        const bool is_guard = team.info.guild_id == city.info.guild_id;
        (is_guard ? guard : attacker) = &team;
        Put(team, is_guard ? Status::Guarding : Status::Waiting);
    }
    if (attacker && guard) {  // neither has been disbanded
        const auto strength = [this](const WarTeam& team) {
            const S2C_ReadySquadInfo& squad = team.Squad();
            const int64_t stamina =
                int64_t{squad.team_stamina} * 50 / std::max(table_.physical_strength_max, 1);
            return std::max<int64_t>(squad.current_team_hp * (50 + stamina) * (90 + Draw(21)) / 10'000, 1);
        };
        const int64_t attack = strength(*attacker), defence = strength(*guard);
        WarTeam &winner = attack > defence ? *attacker : *guard,
                &loser = attack > defence ? *guard : *attacker;
        // A close fight costs the winner more of his health, up to 70 percent.
        const int64_t closeness = std::min(attack, defence) * 1000 / std::max(attack, defence);
        S2C_ReadySquadInfo& squad = winner.Squad();
        const int64_t lost = squad.current_team_hp * closeness / 1000 * closeness / 1000 * 7 / 10;
        squad.current_team_hp = std::max(squad.current_team_hp - static_cast<int32_t>(lost), 1);
        squad.team_stamina = std::max(squad.team_stamina - table_.battle_physical_strength, 0);
        Lose(loser);
    }
    LookAround(city);
}

// Sends a beaten team home. Guards of cities that belong to nobody have no home, and disappear.
void WarRules::Lose(WarTeam& team) {
    S2C_ReadySquadInfo& squad = team.Squad();
    squad.current_team_hp = 0;
    squad.location_city_id = team.info.guild_id == 0 ? 0 : MainCityOf(team.info.guild_id);
    squad.revive_time = team.info.guild_id == 0 ? 0 : war_.time + table_.team_resurrection_time * second;
    Put(team, Status::Reviving);
}

// ---- robots

int64_t WarRules::WorthOf(const WarCity& city, const WarTeam& robot) const {
    const GuildWarCityVO& row = table_.guild_war_city[city.info.city_id];
    const bool is_own = city.info.guild_id == robot.info.guild_id;
    if (IsOfType(row, GuildWarCityType::main)) return 0;
    int64_t guards = 0;
    for (const WarTeam& team : war_.teams) {
        if (team.IsIn(city.info.city_id) && team.info.guild_id == city.info.guild_id)
            guards += team.Squad().current_team_hp;
    }
    if (is_own && guards > 0) return 0;
    const int64_t worth = is_own ? 3 * row.produce_integral : row.get_integral + 6 * row.produce_integral;
    const int64_t own = std::max(robot.Squad().current_team_hp, 1);
    return worth * 100 * own / (own + guards / 3);
}

// Chooses a city for a robot's team: the one that brings most points soon. A team that guards a city alone
// mostly stays, and a weak one goes home.
void WarRules::Think(WarTeam& robot) {
    const S2C_ReadySquadInfo& squad = robot.Squad();
    const Ways ways = WaysOf(robot);
    const int32_t home = MainCityOf(robot.info.guild_id);
    const bool is_weak =
        squad.current_team_hp < squad.team_hp / 3 || squad.team_stamina < table_.battle_physical_strength;
    robot.thinks = war_.time + (10 + Draw(21)) * second;
    if (is_weak && squad.location_city_id != home && ways.contains(home)) return March(robot, ways, home);
    const bool is_alone =
        robot.Is(Status::Guarding) && CountOf(robot.info.guild_id, squad.location_city_id) == 1;
    if (is_alone && Draw(8) > 0) return;

    int32_t target = 0;
    int64_t most = 0;
    for (const WarCity& city : war_.cities) {
        constexpr int64_t patience = 10 * second;
        const int32_t id = city.info.city_id;
        const auto way = ways.find(id);
        const int64_t worth = WorthOf(city, robot);
        if (worth == 0 || way == ways.end() || id == squad.location_city_id) continue;
        if (IsFull(robot.info.guild_id, id)) continue;
        if (city.info.protection_time > war_.time + way->second.time + patience) continue;
        const int64_t value = worth * (50 + Draw(100)) / (way->second.time / second + 15);
        if (value <= most) continue;
        most = value;
        target = id;
    }
    if (target != 0) March(robot, ways, target);
}

}  // namespace game
