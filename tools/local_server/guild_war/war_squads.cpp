/*
 * Rates the player's heroes for the guild war and deals them out into at most three teams.
 * SquadsOf takes the powers from HeroPowersOf, ranks the heroes by them, and gives each team the
 * same number.
 */
#include "tools/local_server/guild_war/war_squads.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "config/records/guild.h"
#include "config/records/heroes.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/battle_setup.h"

namespace game {

tolvi::OrderedMap<int32_t, int32_t> HeroPowersOf(const Asked& asked) {
    enum Factor : int32_t { Colour = 1, Level, Quality };
    const auto& factors = asked.service.tables.Get<GuildConfigVO>().fight_power_factor;
    const auto& known = asked.service.tables.Get<HeroConfigVO>().hero;
    tolvi::OrderedMap<int32_t, int32_t> powers;
    for (const BattleSetup::Hero& hero : BattleSetup::HeroesOf(asked)) {
        // One is added to the level, so that a hero at level 0 still gets one share of that
        // factor.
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
    // Equal sizes mean that the weakest heroes can be left over: 7 heroes make 3 teams of 2, with
    // ranks 1 and 4, 2 and 5, 3 and 6. The division needs the return above for a player without
    // heroes.
    const size_t size = std::min(heroes.size() / teams, most_heroes);
    for (size_t i = 0; i < teams * size; ++i) {
        const auto [power, id] = heroes[i];
        S2C_ReadySquadInfo& squad = squads[i % teams];
        squad.hero_map[id] = power;
        squad.fight_power += power;
        squad.team_hp = squad.fight_power;
    }
    return squads;
}

}  // namespace game
