#include "tools/local_server/guild_war/war.h"

#include <algorithm>
#include <functional>

#include "base/serialization/own_records.h"

namespace game {

RECORD(WarTeam, info, came, thinks, has_marched);
RECORD(WarCity, info, pays, duel_ends, wakes);
RECORD(War, phase, begins, ends, group, time, luck, is_told, guilds, cities, teams, disbanded);
RECORD(GuildWars, wars);

bool War::HasGuild(int32_t guild) const {
    return std::ranges::find(guilds, guild, &S2C_GuildWarfareGuildInfo::guild_id) != guilds.end();
}
const WarCity* War::FindCity(int32_t city) const {
    const auto found = std::ranges::find(cities, city, [](const WarCity& one) { return one.info.city_id; });
    return found == cities.end() ? nullptr : &*found;
}
const WarTeam* War::FindTeam(int32_t player, int32_t index) const {
    const auto found = std::ranges::find_if(teams, [&](const WarTeam& team) {
        return team.info.session_id == player && team.info.team_index == index;
    });
    return found == teams.end() || player <= 0 ? nullptr : &*found;
}
bool War::HasTeamsOf(int32_t player) const {
    return std::ranges::any_of(teams,
                               [player](const WarTeam& team) { return team.info.session_id == player; });
}

std::vector<S2C_GuildWarfareGuildInfo> War::Ranking() const {
    std::vector<S2C_GuildWarfareGuildInfo> ranking = guilds;
    std::ranges::stable_sort(ranking, std::greater(), &S2C_GuildWarfareGuildInfo::score);
    return ranking;
}

}  // namespace game
