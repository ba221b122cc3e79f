#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "config/constants/guild_title.h"
#include "net/messages/guild_records.h"
#include "tools/local_server/server_feature.h"

namespace game {

struct GuildSeat {
    int32_t player = 0;
    int32_t title = static_cast<int32_t>(GuildTitle::Member);
    int32_t contribution = 0;
    int32_t week_contribution = 0;
    int64_t week = 0;  // number of that week in the Calendar

    int32_t ContributionOfThisWeek() const;

    static const tolvi::RecordType Type;
};

// A guild as it's saved. The number of its members and their strength are worked out for each request.
struct GuildRecord {
    S2C_GuildInfo info;
    std::vector<GuildSeat> seats;
    bool has_new_leader = false;   // has not looked at the leader's tools yet
    int64_t day = 0;               // on which a player has signed last,
    int32_t day_contribution = 0;  // and what all have brought then: only so much counts

    const GuildSeat* Find(int32_t player) const;
    GuildSeat* Find(int32_t player);
    // None for players who aren't members.
    GuildTitle TitleOf(int32_t player) const;

    static const tolvi::RecordType Type;
};

struct GuildApplication {
    int32_t player = 0, guild = 0;

    bool operator==(const GuildApplication&) const = default;
    static const tolvi::RecordType Type;
};

// All guilds. Those of the sample players (sample_guilds.h) are only saved once a player has joined them.
//
//     const Guilds all = asked.players.Find(guilds);
//     if (const GuildRecord* own = all.Of(asked.player)) ...
//
//     asked.players.Change([&](Changes& changes) {
//         Guilds& all = changes.Of(guilds);
//         if (GuildRecord* own = all.OpenOf(asked.player)) own->info.guild_declare = text;
//     });
struct Guilds {
    std::vector<GuildRecord> kept;
    std::vector<GuildApplication> applications;  // the oldest first
    int32_t founded = 0;                         // since the beginning

    // Null without one.
    const GuildRecord* Find(int32_t guild) const;
    const GuildRecord* Of(int32_t player) const;
    std::vector<const GuildRecord*> List() const;
    // These return a guild that can be changed.
    GuildRecord* Open(int32_t guild);
    GuildRecord* OpenOf(int32_t player);

    bool HasApplied(int32_t player, int32_t guild) const;
    std::vector<int32_t> ApplicantsOf(int32_t guild) const;
    // Also removes the player's applications for other guilds.
    void Join(GuildRecord& guild, int32_t player);
    // When the last player leaves, a guild ends; one of sample players is again as it was before.
    void Leave(int32_t player);

    static const tolvi::RecordType Type;
};
inline constexpr Common<Guilds> guilds{"guilds"};

// What a player has done as a member of any guild.
struct GuildDeeds {
    int64_t signed_on = 0;                       // a day of the Calendar
    int64_t rewarded_in = 0;                     // a week, for the reward of the guild's level
    int64_t bought_in = 0;                       // a week,
    tolvi::OrderedMap<int32_t, int32_t> bought;  // and how often, by goods
    int64_t left = 0;                            // ms since 1970
    int64_t ranked_in = 0;                       // a season: he has seen how the one before has ended

    static const tolvi::RecordType Type;
};
inline constexpr Kept<GuildDeeds> guild_deeds{"guild_deeds"};

// ---- what players are told

int64_t FightPowerOf(const Players& players, const GuildRecord& guild);
int32_t PlacesOf(const Asked& asked, const GuildRecord& guild);
S2C_GuildSimpleInfo SimpleInfoOf(const Asked& asked, const Guilds& all, const GuildRecord& guild);
// The page of the player's own guild. It's empty if he has none.
S2C_GetGuildInformation GuildInformation(const Asked& asked);
// Lists the members of his guild, and what they are doing. It is the same for all of them.
Messages ListMembers(const Asked& asked);
// Send the guild's page after a change: to all members, or to one player.
void TellGuild(const Asked& asked, int32_t guild);
void TellMember(GameService& service, int32_t player);
// Red dots: applications that the player can decide on, today's signature, and the tools of a new leader.
Said GuildDots(const Asked& asked);
// How the last season has ended for the player's guild, until he has seen it.
Messages TellSeasonOfGuilds(const Asked& asked);
// Removes the dot on the leader's tools.
Messages KnowTools(const Asked& asked);

}  // namespace game
