/*
 * Runs wars without a server: WarRules::Begin makes a War for five guilds of robots, and Advance
 * brings it up to a given time. The state lies in the War, so a new WarRules may be made for each
 * step. One test compares a war advanced in small steps with one that jumps past its end; the
 * other goes through four phases second by second and checks both the rules and the balance.
 */
#include "tools/local_server/guild_war/war_rules.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <set>

#include "tests/tools/local_server/server_test.h"

namespace game {
namespace {

using Status = GuildWarTeamStatus;

struct WarRulesTest : testing::Test {
    // The robots of five guilds alone.
    War Begin(int64_t phase) const {
        std::vector<S2C_GuildWarfareGuildInfo> guilds;
        for (int32_t id = 101; id <= 105; ++id) guilds.push_back({.guild_id = id});
        // Phases lie 435 s apart, so phase 3 begins 1305 s after the round time.
        return WarRules::Begin(table, WarMoment::At(1'800'000'000'000 + phase * 435 * second), guilds, 3000);
    }
    bool IsMain(int32_t city) const {
        return table.guild_war_city[city].city_type == static_cast<int32_t>(GuildWarCityType::main);
    }

    const ServerTables tables{SampleContent()};
    // Refers into tables, so it has to be declared after it.
    const GuildConfigVO& table = tables.Get<GuildConfigVO>();
};

TEST_F(WarRulesTest, GoesAsItGoesHoweverOftenSomebodyLooks) {
    War watched = Begin(0), alone = Begin(0);
    // Looks every 700 ms, at 0, 700, 1400 and so on, while the other war makes one jump. Luck,
    // guilds and teams must come out equal, so Advance may change nothing merely because it was
    // called.
    for (int64_t time = watched.begins; time <= watched.ends; time += 700)
        WarRules(table, watched).Advance(time);
    WarRules(table, watched).Advance(watched.ends + second);
    WarRules(table, alone).Advance(alone.ends + second);
    EXPECT_EQ(watched.luck, alone.luck);
    EXPECT_EQ(watched.guilds, alone.guilds);
    for (size_t i = 0; i < alone.teams.size(); ++i) EXPECT_EQ(watched.teams[i].info, alone.teams[i].info);

    // Nothing goes on behind the end.
    for (const WarCity& city : alone.cities) EXPECT_FALSE(city.info.battle_flag);
    for (const WarTeam& team : alone.teams) {
        if (team.info.guild_id == 0) continue;
        EXPECT_TRUE(team.Is(Status::Guarding) || team.Is(Status::Resting)) << team.Squad().team_status;
        EXPECT_EQ(alone.FindCity(team.Squad().location_city_id)->info.guild_id, team.info.guild_id);
    }
}

TEST_F(WarRulesTest, IsWorthLookingAtInEachPhase) {
    for (int64_t phase = 0; phase < 4; ++phase) {
        War war = Begin(phase);
        WarRules rules(table, war);
        std::set<std::pair<int32_t, int64_t>> taken;  // cities, and until when they're safe
        int64_t quiet = 0, longest_quiet = 0, middle_falls = 0;
        for (int64_t time = war.begins; time < war.ends; time += second) {
            rules.Advance(time);
            bool burns = false;
            for (const WarCity& city : war.cities) {
                const S2C_GuildWarfareGroupCityInfo& info = city.info;
                burns |= info.battle_flag;
                // The pair counts a city again when it is taken anew and gets another
                // protection_time, but once however many seconds that protection is seen.
                if (info.protection_time > 0) taken.emplace(info.city_id, info.protection_time);
                if (info.city_id == 1 && info.guild_id != 0 && middle_falls == 0)
                    middle_falls = time - war.begins;
            }
            // Grows by a second while no city fights and falls to 0 as soon as one does.
            quiet = burns ? 0 : quiet + second;
            longest_quiet = std::max(longest_quiet, quiet);
            for (const WarTeam& team : war.teams) {
                const S2C_ReadySquadInfo& squad = team.Squad();
                ASSERT_TRUE(squad.current_team_hp >= 0 && squad.current_team_hp <= squad.team_hp);
                const WarCity* there = war.FindCity(squad.location_city_id);
                if (team.Is(Status::Waiting)) {
                    ASSERT_TRUE(there->duel_ends > time || there->wakes > time) << "for ever";
                }
                if (!there || !IsMain(there->info.city_id)) continue;
                ASSERT_EQ(there->info.guild_id, team.info.guild_id) << "in others' main city";
            }
        }
        EXPECT_GT(taken.size(), 20u);
        EXPECT_LT(longest_quiet, 60 * second);
        EXPECT_GT(middle_falls, 60 * second) << "it's hard";
        const auto ranking = war.Ranking();
        EXPECT_GT(ranking.back().score, 0);
        // If the last guild has 100 points, the first must have fewer than 600.
        EXPECT_LT(ranking.front().score, ranking.back().score * 6) << "everybody has a chance";
    }
}

}  // namespace
}  // namespace game
