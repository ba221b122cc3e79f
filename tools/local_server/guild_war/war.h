#pragma once

#include <cstdint>
#include <vector>

#include "config/constants/guild_war.h"
#include "net/messages/guild_war_records.h"
#include "tools/local_server/players.h"

namespace game {

struct WarTeam {
    // The record that players see. Robots have a session_id below 0, and those of guild 0 hold the cities
    // that belong to nobody.
    S2C_GuildWarfarePlayerTeamInfo info;
    int64_t came = 0;    // time of arrival: who came first fights first
    int64_t thinks = 0;  // when a robot decides where to go; 0: not while it stands here
    bool has_marched = false;

    S2C_ReadySquadInfo& Squad() { return info.ready_squad_info; }
    const S2C_ReadySquadInfo& Squad() const { return info.ready_squad_info; }
    bool Is(GuildWarTeamStatus status) const { return Squad().team_status == static_cast<int32_t>(status); }
    bool IsOfPlayer() const { return info.session_id > 0; }
    // Whether the team stands in the city, not on its way to or from it.
    bool IsIn(int32_t city) const {
        return Squad().location_city_id == city && !Is(GuildWarTeamStatus::Travelling);
    }

    static const tolvi::RecordType Type;
};

struct WarCity {
    S2C_GuildWarfareGroupCityInfo info;
    int64_t pays = 0;       // when its owner gets points next
    int64_t duel_ends = 0;  // 0: nobody fights there
    int64_t wakes = 0;      // when the next team's protection there ends

    static const tolvi::RecordType Type;
};

// A war of some guilds for all cities, in one phase. WarRules changes it. Times are in ms since 1970.
struct War {
    int32_t phase = 0;                              // a GuildWarPhaseType
    int64_t begins = 0, ends = 0;                   // the fight
    int32_t group = 0;                              // number among the wars of this phase
    int64_t time = 0;                               // up to which it has been fought
    int64_t luck = 1;                               // state of the random numbers
    bool is_told = false;                           // how it has ended, with what it has brought
    std::vector<S2C_GuildWarfareGuildInfo> guilds;  // in the order of their zones
    std::vector<WarCity> cities;
    std::vector<WarTeam> teams;
    std::vector<WarTeam> disbanded;  // whose players have left their guild, and may come back

    bool HasGuild(int32_t guild) const;
    const WarCity* FindCity(int32_t city) const;
    const WarTeam* FindTeam(int32_t player, int32_t index) const;
    bool HasTeamsOf(int32_t player) const;
    // The guilds, sorted by points.
    std::vector<S2C_GuildWarfareGuildInfo> Ranking() const;

    static const tolvi::RecordType Type;
};

// The wars as they were after the last order of a player. What has happened since can be worked out from the
// time.
struct GuildWars {
    std::vector<War> wars;

    static const tolvi::RecordType Type;
};
inline constexpr Common<GuildWars> guild_wars{"guild_war"};

}  // namespace game
