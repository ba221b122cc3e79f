#include "tools/local_server/guild_war/war_muster.h"

#include <algorithm>
#include <functional>
#include <span>
#include <utility>

#include "config/records/guild.h"
#include "config/records/heroes.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/battle_setup.h"
#include "tools/local_server/social/social.h"

namespace game {

tolvi::OrderedMap<int32_t, int32_t> HeroPowersOf(const Asked& asked) {
    enum Factor : int32_t { Colour = 1, Level, Quality };
    const auto& factors = asked.service.tables.Get<GuildConfigVO>().fight_power_factor;
    const auto& known = asked.service.tables.Get<HeroConfigVO>().hero;
    tolvi::OrderedMap<int32_t, int32_t> powers;
    for (const BattleSetup::Hero& hero : BattleSetup::HeroesOf(asked)) {
        powers[hero.id] = known[hero.id].colour * factors[Colour].rate +
                          (hero.level + 1) * factors[Level].rate + hero.quality * factors[Quality].rate;
    }
    return powers;
}

std::vector<S2C_ReadySquadInfo> SquadsOf(const Asked& asked) {
    constexpr size_t most_teams = 3, most_heroes = 5;  // in each
    std::vector<std::pair<int32_t, int32_t>> heroes;   // power, id
    for (const auto& [id, power] : HeroPowersOf(asked)) heroes.emplace_back(power, id);
    std::ranges::stable_sort(heroes, std::greater(), &std::pair<int32_t, int32_t>::first);

    const size_t teams = std::min(most_teams, heroes.size());
    std::vector<S2C_ReadySquadInfo> squads(teams);
    if (teams == 0) return squads;
    const size_t size = std::min(heroes.size() / teams, most_heroes);
    for (const auto& [power, id] : std::span(heroes).first(teams * size)) {
        const auto strength = [&](const S2C_ReadySquadInfo& squad) {
            return std::pair(squad.hero_map.Count() == size, squad.fight_power);
        };
        S2C_ReadySquadInfo& squad = *std::ranges::min_element(squads, {}, strength);
        squad.hero_map[id] = power;
        squad.fight_power += power;
        squad.team_hp = squad.fight_power;
    }
    return squads;
}
int32_t PowerOf(const std::vector<S2C_ReadySquadInfo>& squads) {
    constexpr int32_t least = 100;
    int64_t power = 0;
    for (const S2C_ReadySquadInfo& squad : squads) power += squad.fight_power;
    return std::max(static_cast<int32_t>(power / std::max<int64_t>(std::ssize(squads), 1)), least);
}

S2C_GuildWarfareGuildInfo InWar(const GuildRecord& guild) {
    const S2C_GuildInfo& info = guild.info;
    return {.guild_id = info.guild_id, .guild_name = info.guild_name, .icon = info.icon};
}
bool HasPlayers(const GuildRecord& guild) {
    return !std::ranges::all_of(guild.seats, IsSample, &GuildSeat::player);
}
std::vector<S2C_GuildWarfareGuildInfo> GroupOf(const Guilds& all, const GuildRecord& own,
                                               const WarMoment& moment, const std::vector<War>& wars) {
    constexpr size_t size = 5;
    const auto is_busy = [&](const GuildRecord& guild) {
        return std::ranges::any_of(wars, [&](const War& war) {
            return war.begins == moment.fight_begins && war.HasGuild(guild.info.guild_id);
        });
    };
    std::vector<const GuildRecord*> others;
    for (const GuildRecord* guild : all.List()) {
        if (guild->info.guild_id != own.info.guild_id && !is_busy(*guild)) others.push_back(guild);
    }
    std::ranges::stable_sort(others, std::less(), [&](const GuildRecord* guild) {
        return HasPlayers(*guild) ? -1 : std::abs(guild->info.level - own.info.level);
    });
    std::vector<S2C_GuildWarfareGuildInfo> group = {InWar(own)};
    for (const GuildRecord* guild : others) {
        if (group.size() < size) group.push_back(InWar(*guild));
    }
    // Rotates the guilds, so that they start from other cities in each phase.
    const int64_t phase = moment.fight_begins / (moment.fight_ends - moment.fight_begins);
    std::rotate(group.begin(), group.begin() + phase % std::ssize(group), group.end());
    return group;
}

}  // namespace game
