#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "config/records/guild.h"
#include "tools/local_server/guild_war/war.h"
#include "tools/local_server/guild_war/war_moment.h"
#include "tools/local_server/refusals.h"

namespace game {

// The rules of a War. It only changes with the time and by orders, so it can stand still while nobody looks
// on.
//
// A team that comes to a city of another guild fights its guards one after the other. If there are none, its
// guild gets the city, which is then safe for a while. A beaten team is back at home, and waits there until
// it's revived.
class WarRules {
  public:
    WarRules(const GuildConfigVO& table, War& war) : table_(table), war_(war) {}

    // Gives each guild its main city and those next to it. Their robots are about as strong as a player's
    // team of this power.
    static War Begin(const GuildConfigVO& table, const WarMoment& moment,
                     std::vector<S2C_GuildWarfareGuildInfo> guilds, int32_t power);
    // Goes on up to this time. At the end of the war guards stay where they are, and all others are sent
    // home.
    void Advance(int64_t now);

    // Adds a player's teams in the main city of his guild. If he has left a guild during this war, they are
    // as tired as after a defeat.
    void Join(int32_t guild, int32_t player, const std::vector<S2C_ReadySquadInfo>& squads);
    // Removes a player's teams, wherever they are.
    void Disband(int32_t player);

    const War& Now() const { return war_; }
    int64_t Time() const { return war_.time; }
    bool IsOn() const { return war_.time >= war_.begins && war_.time < war_.ends; }

    // Replaces a guild by another one, which takes over its cities and points.
    void Replace(int32_t old, S2C_GuildWarfareGuildInfo guild);

    // ---- orders
    WarTeam* Find(int32_t player, int32_t index) {
        return const_cast<WarTeam*>(war_.FindTeam(player, index));
    }
    Refused WhyNotSend(const WarTeam& team, int32_t city) const;
    // Sends a team by the shortest way. The caller checks first whether it may go.
    void Send(WarTeam& team, int32_t city);
    void ArriveNow(WarTeam& team);
    void ReviveNow(WarTeam& team);
    // Time of the way in ms; empty if there is none.
    std::optional<int64_t> TimeTo(const WarTeam& team, int32_t city) const;

  private:
    struct Step {
        int64_t time = 0;    // since the beginning
        int32_t before = 0;  // the city that it comes from
    };
    using Ways = std::map<int32_t, Step>;

    // The shortest ways to all cities that the team can reach. Other guilds' main cities are closed.
    Ways WaysOf(const WarTeam& team) const;
    int32_t MainCityOf(int32_t guild) const;
    // Teams of the guild that are in the city, or on their way there.
    int32_t CountOf(int32_t guild, int32_t city) const;
    bool IsFull(int32_t guild, int32_t city) const;
    WarCity& CityOf(const WarTeam& team);

    int32_t Draw(int32_t count);  // from 0
    bool DoNext(int64_t now);
    void BreakOff();
    void March(WarTeam& team, const Ways& ways, int32_t city);
    void Arrive(WarTeam& team);
    void Recover(WarTeam& team) const;
    void LookAround(WarCity& city);
    void EndDuel(WarCity& city);
    void Lose(WarTeam& team);
    void Take(WarCity& city, int32_t guild);
    void AddScore(int32_t guild, int32_t points);
    void Think(WarTeam& robot);
    int64_t WorthOf(const WarCity& city, const WarTeam& robot) const;

    const GuildConfigVO& table_;
    War& war_;
};

}  // namespace game
