#include "tools/local_server/guild_war/war.h"

#include <algorithm>
#include <functional>

#include "base/serialization/record_fields.h"

namespace game {

using tolvi::value_type;

const tolvi::RecordType WarTeam::Type = [] {
    static constexpr tolvi::Field fields[] = {
        {"info", offsetof(WarTeam, info), value_type<S2C_GuildWarfarePlayerTeamInfo>},
        {"came", offsetof(WarTeam, came), value_type<int64_t>},
        {"thinks", offsetof(WarTeam, thinks), value_type<int64_t>},
        {"has_marched", offsetof(WarTeam, has_marched), value_type<bool>},
    };
    return tolvi::MakeRecordType<WarTeam>("WarTeam", fields);
}();
const tolvi::RecordType WarCity::Type = [] {
    static constexpr tolvi::Field fields[] = {
        {"info", offsetof(WarCity, info), value_type<S2C_GuildWarfareGroupCityInfo>},
        {"pays", offsetof(WarCity, pays), value_type<int64_t>},
        {"duel_ends", offsetof(WarCity, duel_ends), value_type<int64_t>},
        {"wakes", offsetof(WarCity, wakes), value_type<int64_t>},
    };
    return tolvi::MakeRecordType<WarCity>("WarCity", fields);
}();
const tolvi::RecordType War::Type = [] {
    static constexpr tolvi::Field fields[] = {
        {"phase", offsetof(War, phase), value_type<int32_t>},
        {"begins", offsetof(War, begins), value_type<int64_t>},
        {"ends", offsetof(War, ends), value_type<int64_t>},
        {"group", offsetof(War, group), value_type<int32_t>},
        {"time", offsetof(War, time), value_type<int64_t>},
        {"luck", offsetof(War, luck), value_type<int64_t>},
        {"is_told", offsetof(War, is_told), value_type<bool>},
        {"guilds", offsetof(War, guilds), value_type<std::vector<S2C_GuildWarfareGuildInfo>>},
        {"cities", offsetof(War, cities), value_type<std::vector<WarCity>>},
        {"teams", offsetof(War, teams), value_type<std::vector<WarTeam>>},
    };
    return tolvi::MakeRecordType<War>("War", fields);
}();
const tolvi::RecordType GuildWars::Type = [] {
    static constexpr tolvi::Field fields[] = {
        {"wars", offsetof(GuildWars, wars), value_type<std::vector<War>>},
    };
    return tolvi::MakeRecordType<GuildWars>("GuildWars", fields);
}();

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
